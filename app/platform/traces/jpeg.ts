import { textAt, viewOf, type Bytes } from './bytes.ts'

const [orientationTag, startOfScan, comment] = [0x0112, 0xda, 0xfe]

/** Leaves the picture itself, its colours and how the camera was held. What follows the picture, such as a film, goes. */
export function* cleanJpeg(bytes: Bytes): Iterable<Bytes> {
  const view = viewOf(bytes)
  yield bytes.subarray(0, 2)
  let at = 2
  while (at + 4 <= bytes.length && bytes[at + 1] !== startOfScan) {
    const isFiller = bytes[at + 1] === 0xff
    const segment = bytes.subarray(at, at + (isFiller ? 1 : 2 + view.getUint16(at + 2)))
    at += segment.length
    if (isFiller) continue
    const orientation = readOrientation(segment)
    if (orientation) yield writeOrientation(orientation)
    else if (isLook(segment)) yield segment
  }
  yield bytes.subarray(at, endOfPicture(bytes, at))
}

/** Programs keep their notes in segments 0xe0 to 0xef: only some of these tell how the picture looks. */
function isLook(segment: Bytes) {
  const kind = segment[1]!
  if (kind < 0xe0 || kind > 0xef) return kind !== comment
  return /^(JFIF\0|ICC_PROFILE\0|Adobe)/.test(textAt(segment, 4, 12))
}

function readOrientation(segment: Bytes) {
  if (segment[1] !== 0xe1 || textAt(segment, 4, 6) !== 'Exif\0\0' || segment.length < 20) return undefined
  const notes = viewOf(segment.subarray(10))
  const isLittle = notes.getUint16(0) === 0x4949
  const entries = notes.getUint32(4, isLittle) + 2
  for (let entry = entries; entry + 12 <= notes.byteLength; entry += 12)
    if (notes.getUint16(entry, isLittle) === orientationTag) return notes.getUint16(entry + 8, isLittle) & 0xf
  return undefined
}

/** A segment with this one note. */
const writeOrientation = (orientation: number) =>
  new Uint8Array([
    ...[0xff, 0xe1, 0, 34, ...new TextEncoder().encode('Exif\0\0MM\0*'), 0, 0, 0, 8, 0, 1],
    ...[0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, orientation, 0, 0, 0, 0, 0, 0],
  ])

/** Inside the picture's data no end is written. */
function endOfPicture(bytes: Bytes, from: number) {
  for (let at = bytes.indexOf(0xff, from); at >= 0; at = bytes.indexOf(0xff, at + 1)) if (bytes[at + 1] === 0xd9) return at + 2
  return bytes.length
}
