/** Bytes that own their buffer, as the web's crypto and streams ask for. */
export type Bytes = Uint8Array<ArrayBuffer>

const base64url = { alphabet: 'base64url' } as const

/** Base64url with "=": the only text form that either side takes. */
export const toBase64url = (bytes: Uint8Array) => bytes.toBase64(base64url)

export const fromBase64url = (text: string): Bytes =>
  Uint8Array.fromBase64(text, { ...base64url, lastChunkHandling: 'strict' })

export const toUtf8 = (text: string): Bytes => new TextEncoder().encode(text)

export const fromUtf8 = (bytes: Uint8Array) => new TextDecoder().decode(bytes)

export function join(parts: Uint8Array[]): Bytes {
  const whole = new Uint8Array(parts.reduce((length, part) => length + part.length, 0))
  let offset = 0
  for (const part of parts) {
    whole.set(part, offset)
    offset += part.length
  }
  return whole
}

export function* pieces(bytes: Bytes, size: number) {
  for (let start = 0; start < bytes.length; start += size) yield bytes.subarray(start, start + size)
}
