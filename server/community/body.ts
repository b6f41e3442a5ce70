/*
 * Checks the content of a post or a comment before it is stored, and says which picture addresses
 * are acceptable.
 */
import { bodyCharacters, longestAddress, picturesOfBody } from '../limits.ts'
import { refuseUnless } from '../refusal.ts'

/** What a post or a comment says and shows. Gives it as it is stored. */
export function writeBody(content: unknown) {
  // Object turns null and undefined into an empty object, so missing content is refused below
  // instead of throwing here.
  const { say, images = [] } = Object(content) as { say?: unknown; images?: unknown }
  refuseUnless(typeof say === 'string' && Array.isArray(images), '内容格式错误')
  refuseUnless(say.trim() || images.length, '内容不能为空')
  refuseUnless(images.length <= picturesOfBody && images.every(isPictureAddress), '图片地址错误')
  const body = JSON.stringify(content)
  // The images have a limit of their own, so their JSON is subtracted. What remains includes any
  // other fields sent along, and escaped characters count at their escaped length.
  refuseUnless(body.length - JSON.stringify(images).length <= bodyCharacters, '内容过长')
  return body
}

export const isPictureAddress = (address: unknown) =>
  typeof address === 'string' && /^https?:\/\//.test(address) && address.length <= longestAddress
