/*
 * Seals messages between two parties who hold RSA keys, and opens them again. Sealing packs the
 * text, pads and encrypts it in blocks for the receiver, and signs the encrypted bytes; opening
 * runs the same steps backwards and starts with the signature. The open variants leave out the
 * encryption and keep the rest. Faults in a received message or its keys end as CipherError, while
 * an oversized text and failures in sealing are reported as other errors.
 */
import { applyPrivateKey, applyPublicKey } from '#protocol/rsa'
import { type Bytes, fromBase64url, toBase64url } from './bytes.ts'
import { gunzip, gzip, TooLarge } from './gzip.ts'
import { readPrivateKey, readPublicKey, writePrivateKey, writePublicKey } from './keys.ts'
import { blockLength, pad, unpad } from './padding.ts'
import { remember } from './remember.ts'

/** Both texts are Base64url with "=". */
export interface Sealed {
  /**
   * Made over the bytes that `data` stands for, not over its Base64 text.
   */
  sign: string
  /**
   * RSA blocks from `encode`, or the bare gzip bytes from `encodeOpen`. Nothing in the message
   * says which, so the caller must pick the matching decoder.
   */
  data: string
}

/** The message was not made by the expected sender for this receiver: one of them holds an old key. */
export class CipherError extends Error {
  override name = 'CipherError'
}

/**
 * 32 MiB, the most that a message may unpack to unless the caller gives another limit.
 */
const unpackedLimit = 32 * 1024 * 1024
const signatureScheme = { name: 'RSASSA-PKCS1-v1_5', hash: 'SHA-256' }

export async function generateKeys() {
  // The exponent is given as big-endian bytes: 1, 0, 1 is 65537.
  const parameters = { ...signatureScheme, modulusLength: 2048, publicExponent: Uint8Array.of(1, 0, 1) }
  const pair = await crypto.subtle.generateKey(parameters, true, ['sign', 'verify'])
  // The pair has to be extractable for this export. A private JWK holds `n` and `e` too, so both
  // PEM texts come from this one key.
  const key = await crypto.subtle.exportKey('jwk', pair.privateKey)
  return { publicKey: writePublicKey(key), privateKey: writePrivateKey(key) }
}

/** Packs, encrypts for the receiver and signs. */
export async function encode(plain: Bytes, receiverPublicKey: string, senderPrivateKey: string): Promise<Sealed> {
  try {
    // Packing comes first because encrypted bytes don't shrink. The signature comes last so that
    // the receiver can check it before decrypting.
    return await signed(await applyPublicKey(pad(await gzip(plain)), receiverPublicKey), senderPrivateKey)
  } catch (cause) {
    throw failure('Encryption failed', cause)
  }
}

/** A text of more than `most` bytes is refused before it is whole. */
export async function decode(
  message: Sealed,
  senderPublicKey: string,
  receiverPrivateKey: string,
  most = unpackedLimit,
) {
  // Nothing is decrypted or unpacked until the sender's signature holds.
  const data = await verified(message, senderPublicKey)
  if (data.length % blockLength) throw unreadable()
  return unpack(unpad(await applyPrivateKey(data, receiverPrivateKey)), most)
}

/** Packs and signs, for a receiver whose key isn't known yet: anyone can read it. */
export async function encodeOpen(plain: Bytes, senderPrivateKey: string): Promise<Sealed> {
  try {
    return await signed(await gzip(plain), senderPrivateKey)
  } catch (cause) {
    throw failure('Signing failed', cause)
  }
}

/**
 * `data` goes straight from the signature check to unpacking, so there is no block length to check
 * and no padding to take off.
 */
export const decodeOpen = async (message: Sealed, senderPublicKey: string, most = unpackedLimit) =>
  unpack(await verified(message, senderPublicKey), most)

/**
 * Keys arrive as PEM, which Web Crypto doesn't import, so they pass through JWK. The imported key
 * can sign and nothing else, and can't be exported.
 */
const signingKey = remember((pem) =>
  crypto.subtle.importKey('jwk', readPrivateKey(pem), signatureScheme, false, ['sign']),
)

const verifyingKey = remember((pem) =>
  crypto.subtle.importKey('jwk', readPublicKey(pem), signatureScheme, false, ['verify']),
)

async function signed(data: Bytes, privateKey: string) {
  const sign = await crypto.subtle.sign(signatureScheme, await signingKey(privateKey), data)
  return { sign: toBase64url(new Uint8Array(sign)), data: toBase64url(data) }
}

/**
 * Gives the signed bytes, so that callers go on with exactly what was checked. Bad Base64 in
 * either text and an unreadable PEM fail within the `try` and count as a CipherError as well.
 */
async function verified({ sign, data }: Sealed, publicKey: string) {
  try {
    const bytes = fromBase64url(data)
    const key = await verifyingKey(publicKey)
    if (await crypto.subtle.verify(signatureScheme, key, fromBase64url(sign), bytes)) return bytes
  } catch (cause) {
    throw new CipherError('unreadable signature', { cause })
  }
  // Stands outside the `try`: within it, the `catch` would turn it into an "unreadable signature".
  throw new CipherError('wrong signature')
}

/**
 * `packed` is undefined when `unpad` gave no text, as it may after decryption with the wrong key.
 */
async function unpack(packed: Bytes | undefined, most: number) {
  if (!packed) throw unreadable()
  try {
    // The `await` is needed: without it a rejected promise would leave the function past the
    // `catch`.
    return await gunzip(packed, most)
  } catch (error) {
    // TooLarge goes through unchanged, because the keys were right and replacing them wouldn't
    // help.
    throw error instanceof TooLarge ? error : unreadable()
  }
}

const unreadable = () => new CipherError('unreadable data')

const failure = (what: string, cause: unknown) =>
  new Error(`${what}: ${cause instanceof Error ? cause.message : cause}`, { cause })
