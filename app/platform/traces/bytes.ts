/**
 * Reads numbers and characters from bytes; positions in a subarray count from its own start.
 */
export type Bytes = Uint8Array<ArrayBuffer>

export const viewOf = (bytes: Bytes) => new DataView(bytes.buffer, bytes.byteOffset, bytes.length)

export const textAt = (bytes: Bytes, at: number, length: number) => String.fromCharCode(...bytes.subarray(at, at + length))
