type Bytes = Uint8Array<ArrayBuffer>

const viewOf = (bytes: Bytes) => new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
const nameAt = (bytes: Bytes, at: number) => String.fromCharCode(...bytes.subarray(at, at + 4))

/** Leaves out texts, times and what the camera noted. */
export function* cleanPng(bytes: Bytes): Iterable<Bytes> {
  const view = viewOf(bytes)
  yield bytes.subarray(0, 8)
  for (let at = 8, end; at + 12 <= bytes.length; at = end) {
    end = at + 12 + view.getUint32(at)
    if (!/eXIf|tEXt|zTXt|iTXt|tIME/.test(nameAt(bytes, at + 4))) yield bytes.subarray(at, end)
  }
}

/** Empties the notes where they are, so that all lengths stay true. */
export function* cleanWebp(bytes: Bytes): Iterable<Bytes> {
  const view = viewOf(bytes)
  for (let at = 12, end; at + 8 <= bytes.length; at = end) {
    const length = view.getUint32(at + 4, true)
    end = at + 8 + length + (length % 2)
    if (/EXIF|XMP /.test(nameAt(bytes, at))) bytes.fill(0, at + 8, end)
  }
  yield bytes
}
