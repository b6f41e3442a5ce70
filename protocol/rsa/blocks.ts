import { constants, createPrivateKey, createPublicKey, privateDecrypt, publicEncrypt } from 'node:crypto'
import { type Bytes, join, pieces } from '../bytes.ts'
import { readPrivateKey, readPublicKey } from '../keys.ts'
import { blockLength } from '../padding.ts'
import { remember } from '../remember.ts'

export interface Job {
  kind: 'public' | 'private'
  blocks: Bytes
  pem: string
}

const publicKey = remember((pem) => createPublicKey({ key: readPublicKey(pem), format: 'jwk' }))
const privateKey = remember((pem) => createPrivateKey({ key: readPrivateKey(pem), format: 'jwk' }))
const padding = constants.RSA_NO_PADDING

/** What a thread of the pool runs. */
export default function raise({ kind, blocks, pem }: Job) {
  const raiseBlock = kind === 'public' ? encryptWith(pem) : decryptWith(pem)
  return join([...pieces(blocks, blockLength)].map(raiseBlock))
}

function encryptWith(pem: string) {
  const key = publicKey(pem)
  return (block: Bytes): Uint8Array => publicEncrypt({ key, padding }, block)
}

/** A block that isn't below the modulus is refused; as zeros it fails like any other bad one. */
function decryptWith(pem: string) {
  const key = privateKey(pem)
  return (block: Bytes): Uint8Array => {
    try {
      return privateDecrypt({ key, padding }, block)
    } catch {
      return new Uint8Array(blockLength)
    }
  }
}
