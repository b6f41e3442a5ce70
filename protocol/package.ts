/*
 * Writes and reads one binary entry: a 4-byte mark, then for each batch a 4-byte length and that
 * many bytes of JSON in UTF-8. writeEntry builds it in memory, while readEntry yields batch by
 * batch from chunks of whatever size. Input hides the chunk borders and tells an end between two
 * records from one within a record.
 */
import { type Bytes, fromUtf8, join, toUtf8 } from './bytes.ts'
import type { SyncBatch } from './names.ts'

const magicNumber = 0x12345678

/** One file of the package's zip. */
export function writeEntry(batches: SyncBatch[]) {
  const records = batches.map((batch) => toUtf8(JSON.stringify(batch)))
  return join([uint32(magicNumber), ...records.flatMap((record) => [uint32(record.length), record])])
}

/** Ends only where the entry does; one that is cut short or damaged fails after its last good batch. */
export async function* readEntry(chunks: AsyncIterable<Uint8Array> | Iterable<Uint8Array>) {
  const entry = new Input(chunks)
  const magic = await entry.take(4)
  // An entry without a single byte passes as one without batches.
  if (magic && readUint32(magic) !== magicNumber) throw new Error('无效的magic number')
  for (let size; (size = await entry.take(4)); ) {
    // An end right after a length gives nothing instead of throwing, so it is turned into a
    // failure here.
    yield JSON.parse(fromUtf8((await entry.take(readUint32(size))) ?? cutShort())) as SyncBatch
  }
}

class Input {
  #chunks: AsyncIterator<Uint8Array> | Iterator<Uint8Array>
  #read: Uint8Array = new Uint8Array()

  constructor(chunks: AsyncIterable<Uint8Array> | Iterable<Uint8Array>) {
    this.#chunks = Symbol.asyncIterator in chunks ? chunks[Symbol.asyncIterator]() : chunks[Symbol.iterator]()
  }

  /** Gives nothing at the end. */
  async take(size: number) {
    if (this.#read.length < size) await this.#readUpTo(size)
    if (!this.#read.length && size) return undefined
    const bytes = this.#read.subarray(0, size)
    this.#read = this.#read.subarray(size)
    return bytes.length < size ? cutShort() : bytes
  }

  /**
   * Collects chunks until `size` bytes are there or the source ends, and joins them once instead
   * of after each chunk.
   */
  async #readUpTo(size: number) {
    const parts = [this.#read]
    for (let length = this.#read.length; length < size; length += parts.at(-1)!.length) {
      const { done, value } = await this.#chunks.next()
      if (done) break
      parts.push(value)
    }
    this.#read = join(parts)
  }
}

function cutShort(): never {
  throw new Error('the entry is cut short')
}

function uint32(number: number): Bytes {
  const bytes = new Uint8Array(4)
  new DataView(bytes.buffer).setUint32(0, number, true)
  return bytes
}

/**
 * The bytes may be a view into a larger chunk, so the offset has to go along.
 */
const readUint32 = (bytes: Uint8Array) => new DataView(bytes.buffer, bytes.byteOffset).getUint32(0, true)
