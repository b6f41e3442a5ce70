import { textAt, viewOf, type Bytes } from './bytes.ts'

/** Leaves out texts, times and what the camera noted. */
export function* cleanPng(bytes: Bytes): Iterable<Bytes> {
  const view = viewOf(bytes)
  yield bytes.subarray(0, 8)
  for (let at = 8, end; at + 12 <= bytes.length; at = end) {
    end = at + 12 + view.getUint32(at)
    if (!/eXIf|tEXt|zTXt|iTXt|tIME/.test(textAt(bytes, at + 4, 4))) yield bytes.subarray(at, end)
  }
}

/** Empties the notes where they are, so that all lengths stay true. */
export function* cleanWebp(bytes: Bytes): Iterable<Bytes> {
  const view = viewOf(bytes)
  for (let at = 12, end; at + 8 <= bytes.length; at = end) {
    const length = view.getUint32(at + 4, true)
    end = at + 8 + length + (length % 2)
    if (/EXIF|XMP /.test(textAt(bytes, at, 4))) bytes.fill(0, at + 8, end)
  }
  yield bytes
}
