import { textAt, viewOf, type Bytes } from './bytes.ts'

interface Box {
  kind: string
  start: number
  end: number
}

/** Film files are boxes in boxes. The notes lie in `moov`, beside where each picture begins: they are emptied in place. */
export async function cleanFilm(film: Blob): Promise<Blob> {
  const parts: BlobPart[] = []
  for (let at = 0; at < film.size; ) {
    const { kind, start, end } = readBox(await read(film, at, at + 16), 0, film.size - at)
    const box = film.slice(at + start, at + end)
    parts.push(kind === 'uuid' ? emptied(box.size) : kind === 'moov' ? cleanBoxes(await read(box, 0, box.size), 8) : box)
    at += end
  }
  return new Blob(parts, { type: film.type })
}

const read = async (film: Blob, start: number, end: number) => new Uint8Array(await film.slice(start, end).arrayBuffer())

const isNote = (kind: string) => /udta|meta|uuid/.test(kind)

function cleanBoxes(bytes: Bytes, from: number, to = bytes.length): Bytes {
  for (let at = from; at + 8 <= to; ) {
    const { kind, end } = readBox(bytes, at, to)
    if (isNote(kind)) bytes.set(emptied(end - at), at)
    else if (/trak|mdia/.test(kind)) cleanBoxes(bytes, at + 8, end)
    else if (/(mv|tk|md)hd/.test(kind)) forgetTimes(bytes.subarray(at, end))
    at = end
  }
  return bytes
}

/** When it was made and changed, in four bytes each, or in eight. */
const forgetTimes = (head: Bytes) => head.fill(0, 12, head[8] ? 28 : 20)

/** One whose length makes no sense reaches to the end. */
function readBox(bytes: Bytes, start: number, most: number): Box {
  const view = viewOf(bytes)
  if (start + 8 > bytes.length) return { kind: '', start, end: most }
  const short = view.getUint32(start)
  const length = short === 1 && start + 16 <= bytes.length ? Number(view.getBigUint64(start + 8)) : short
  const end = length < 8 ? most : Math.min(start + length, most)
  return { kind: textAt(bytes, start + 4, 4), start, end }
}

/** A box that players pass over. */
function emptied(length: number): Bytes {
  const box = new Uint8Array(length)
  viewOf(box).setUint32(0, length)
  box.set(new TextEncoder().encode('free'), 4)
  return box
}
