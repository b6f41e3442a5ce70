import { type Bytes, join } from './bytes.ts'

export class TooLarge extends Error {}

export async function gzip(bytes: Bytes) {
  return join(await Array.fromAsync(pass(bytes, new CompressionStream('gzip'))))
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

function pass(bytes: Bytes, { writable, readable }: CompressionStream | DecompressionStream) {
  const writer = writable.getWriter()
  // The reader hears of the same failure.
  Promise.all([writer.write(bytes), writer.close()]).catch(() => {})
  return readable as ReadableStream<Bytes>
}
