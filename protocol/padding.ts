import { type Bytes, join, pieces } from './bytes.ts'

/** The size of a 2048-bit key's numbers. */
export const blockLength = 256
const leastPadding = 11

/** Cuts the text into pieces, each padded for encryption as PKCS#1 v1.5 has it. */
export function pad(text: Bytes) {
  return join([...pieces(text, blockLength - leastPadding)].map(padPiece))
}

/** Gives nothing if any block is bad, and doesn't tell which or why: that would help to guess the text. */
export function unpad(blocks: Bytes) {
  const texts = [...pieces(blocks, blockLength)].map(textOf)
  return texts.every((text) => text !== undefined) ? join(texts) : undefined
}

function padPiece(piece: Bytes) {
  const block = new Uint8Array(blockLength)
  const start = blockLength - piece.length
  block[1] = 2
  fillWithoutZeros(block.subarray(2, start - 1))
  block.set(piece, start)
  return block
}

function fillWithoutZeros(bytes: Bytes) {
  crypto.getRandomValues(bytes)
  for (let zero; (zero = bytes.indexOf(0)) >= 0; ) crypto.getRandomValues(bytes.subarray(zero, zero + 1))
}

function textOf(block: Bytes) {
  const end = block.indexOf(0, 2)
  return block[0] === 0 && block[1] === 2 && end >= leastPadding - 1 ? block.subarray(end + 1) : undefined
}
