/*
 * Raises blocks to the power of an RSA key with plain bigints, on the calling thread. Each block
 * is read as one big-endian number, raised modulo n and written back at full length; padding is
 * left to the caller.
 */
import type { Bytes } from './bytes.ts'
import { join, pieces } from './bytes.ts'
import { readPrivateKey, readPublicKey } from './keys.ts'
import { BLOCK } from './padding.ts'

export async function applyPublicKey(blocks: Bytes, pem: string): Promise<Bytes> {
  const { e, n } = readPublicKey(pem)
  return powers(blocks, number(e!), number(n!))
}

export async function applyPrivateKey(blocks: Bytes, pem: string): Promise<Bytes> {
  const { d, n } = readPrivateKey(pem)
  return powers(blocks, number(d!), number(n!))
}

const powers = (blocks: Bytes, exponent: bigint, modulus: bigint) =>
  join([...pieces(blocks, BLOCK)].map((block) => toBlock(power(toNumber(block), exponent, modulus))))

const number = (jwk: string) => toNumber(Uint8Array.fromBase64(jwk, { alphabet: 'base64url' }))
const toNumber = (bytes: Bytes) => BigInt(`0x${bytes.toHex()}`)
/**
 * Leading zeros are kept, or the blocks after a small number would shift.
 */
const toBlock = (value: bigint) => Uint8Array.fromHex(value.toString(16).padStart(2 * BLOCK, '0'))

/**
 * Squares for each bit from the top and multiplies where it is 1: for 5, binary 101, the result
 * goes 1, b, b², b⁵.
 */
function power(base: bigint, exponent: bigint, modulus: bigint) {
  let result = 1n
  for (const bit of exponent.toString(2)) {
    result = (result * result) % modulus
    if (bit === '1') result = (result * base) % modulus
  }
  return result
}
