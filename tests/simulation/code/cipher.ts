/*
 * Carries each message as plain base64url text, so what encode puts into data comes back from
 * decode byte for byte without a key.
 */
import { type Bytes, fromBase64url, toBase64url } from '#protocol/bytes.ts'

export interface Sealed {
  sign: string
  data: string
}

export class CipherError extends Error {
  override name = 'CipherError'
}

export const generateKeys = async () => ({ publicKey: 'public', privateKey: 'private' })

/** Only says for whom it is and from whom. */
export async function encode(plain: Bytes, receiver: string, sender: string): Promise<Sealed> {
  return { sign: `${sender} to ${receiver}`, data: toBase64url(plain) }
}

/**
 * Neither name is compared with sign, so the bytes come back whoever is named.
 */
export const decode = async ({ data }: Sealed, _sender: string, _receiver: string) => fromBase64url(data)
export const encodeOpen = (plain: Bytes, sender: string) => encode(plain, '', sender)
export const decodeOpen = (message: Sealed, sender: string) => decode(message, sender, '')
