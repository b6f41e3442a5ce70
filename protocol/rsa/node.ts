import { constants, createPrivateKey, createPublicKey, privateDecrypt, publicEncrypt } from 'node:crypto'
import { type Bytes, join, pieces } from '../bytes.ts'
import { readPrivateKey, readPublicKey } from '../keys.ts'
import { blockLength } from '../padding.ts'
import { remember } from '../remember.ts'

const publicKey = remember((pem) => createPublicKey({ key: readPublicKey(pem), format: 'jwk' }))
const privateKey = remember((pem) => createPrivateKey({ key: readPrivateKey(pem), format: 'jwk' }))
const padding = constants.RSA_NO_PADDING

export async function applyPublicKey(blocks: Bytes, pem: string) {
  const key = publicKey(pem)
  return join([...pieces(blocks, blockLength)].map((block) => publicEncrypt({ key, padding }, block)))
}

export async function applyPrivateKey(blocks: Bytes, pem: string) {
  const key = privateKey(pem)
  return join([...pieces(blocks, blockLength)].map((block) => powerOrZeros({ key, padding }, block)))
}

/** A block that isn't below the modulus is refused; as zeros it fails like any other bad one. */
function powerOrZeros(key: Parameters<typeof privateDecrypt>[0], block: Bytes): Uint8Array {
  try {
    return privateDecrypt(key, block)
  } catch {
    return new Uint8Array(blockLength)
  }
}
