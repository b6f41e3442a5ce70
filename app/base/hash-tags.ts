/** Addresses of web pages have such signs, too: https://mp.weixin.qq.com/s/AbCd#rd. Without a limit, thousands of signs take seconds. */
const notInAddress = String.raw`(?<!https?://[!-~]{0,1000}(?=#[!-~]))`

/** A hash sign and a word that ends at white space, at the end of the text or before "＃#". */
export const tagPattern = new RegExp(String.raw`${notInAddress}[＃#]([^\s＃#]+(?=\s|$|＃#))`, 'g')

/** A name as it stands behind a hash sign: a blank would end it. */
export const toTagName = (name: string) => name.replace(/[\s＃#]/g, '')

/** The names of the tags in a text, without their sign, each once. */
export const getTags = (text: string) => [
  ...new Set(Array.from(text.matchAll(tagPattern), ([, name]) => name!)),
]

/**
 * Plain text and tags take turns, beginning with plain text. For readers a tag ends at its punctuation, so that it
 * leads to whatever else has the same name.
 */
export const splitByTags = (text: string) => text.split(readTag)
const readTag = new RegExp(String.raw`(${notInAddress}#[\w\u4e00-\u9fa5]+)`)

/** The names under which the text is found where a reader taps this tag: with what its writer has put right behind it. */
export const namesBehind = (text: string, tag: string) => [
  ...new Set([tag.slice(1), ...getTags(text).filter((name) => splitByTags(`#${name}`)[1] === tag)]),
]
