import { fromUtf8, toUtf8 } from './bytes.ts'

/** Under these names the values travel as headers. */
const handshakeFields = ['sessionId', 'deviceId', 'appVersion', 'webSocketType'] as const

export type Handshake = Record<(typeof handshakeFields)[number], string>

/** A browser can't set headers on its socket: there the values travel as the one subprotocol it offers. */
export const writeHandshake = (values: Handshake) =>
  handshakeFields.map((field) => toUtf8(values[field]).toBase64({ alphabet: 'base64url', omitPadding: true })).join('.')

export function readHandshake(subprotocol: string): Handshake | undefined {
  const parts = subprotocol.split('.')
  if (parts.length !== handshakeFields.length) return undefined
  try {
    const values = parts.map((part) => fromUtf8(Uint8Array.fromBase64(part, { alphabet: 'base64url' })))
    return Object.fromEntries(handshakeFields.map((field, i) => [field, values[i]])) as Handshake
  } catch {
    return undefined
  }
}
