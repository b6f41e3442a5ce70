import { fromBase64url, toBase64url, toUtf8, type Bytes } from '#protocol/bytes.ts'

/** What is kept of a pattern or password. */
interface SecretHash {
  salt: string
  rounds: number
  hash: string
}

const rounds = 600_000

export const hashSecret = (secret: string) => derive(secret, crypto.getRandomValues(new Uint8Array(16)), rounds)

/** Also compares with a secret that an earlier version kept as it was. */
export async function isSecret(entered: string, kept: unknown) {
  if (kept === undefined) return false
  const known = isHash(kept) ? kept : await hashSecret(String(kept))
  const { hash } = await derive(entered, fromBase64url(known.salt), known.rounds)
  return isSame(fromBase64url(hash), fromBase64url(known.hash))
}

const isHash = (kept: unknown): kept is SecretHash => typeof kept === 'object' && kept !== null && 'hash' in kept

async function derive(secret: string, salt: Bytes, iterations: number): Promise<SecretHash> {
  const key = await crypto.subtle.importKey('raw', toUtf8(secret), 'PBKDF2', false, ['deriveBits'])
  const bits = await crypto.subtle.deriveBits({ name: 'PBKDF2', hash: 'SHA-256', salt, iterations }, key, 256)
  return { salt: toBase64url(salt), rounds: iterations, hash: toBase64url(new Uint8Array(bits)) }
}

/** Takes equally long wherever the first difference is. */
const isSame = (one: Bytes, other: Bytes) =>
  one.reduce((difference, byte, index) => difference + Math.abs(byte - other[index]!), 0) === 0
