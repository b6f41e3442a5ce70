import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { refuseUnless } from '../refusal.ts'

const passwordLength = 32
const derive = promisify<string, Buffer, number, Buffer>(scrypt)

/** Phones send a digest; as good as the password itself, it is stored only salted and slowly hashed. */
export async function hashPassword(digest: string) {
  refuseUnless(/^[0-9a-f]{64}$/.test(digest), '密码格式错误')
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${(await derive(digest, salt, passwordLength)).toString('hex')}`
}

export async function isPassword(digest: string, stored: string) {
  const [salt, key] = stored.split(':').map((part) => Buffer.from(part, 'hex'))
  return timingSafeEqual(await derive(digest, salt!, passwordLength), key!)
}
