import type { Bytes } from './bytes.ts'
import { join } from './bytes.ts'

export class TooLarge extends Error {}

export async function gzip(bytes: Bytes) {
  const packed = pass(bytes, new CompressionStream('gzip'))
  return join(await Array.fromAsync(packed))
}

/** Fails on anything after the packed text, too, and stops as soon as the text grows beyond `limit`. */
export async function gunzip(bytes: Bytes, limit: number) {
  const parts: Bytes[] = []
  let length = 0
  for await (const part of pass(bytes, new DecompressionStream('gzip'))) {
    length += part.length
    if (length > limit) throw new TooLarge(`unpacked text over ${limit} bytes`)
    parts.push(part)
  }
  return join(parts)
}

const pass = (bytes: Bytes, stream: CompressionStream | DecompressionStream): ReadableStream<Bytes> =>
  new Blob([bytes]).stream().pipeThrough(stream)
