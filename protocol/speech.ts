import type { Bytes } from './bytes.ts'
import { join } from './bytes.ts'

export const SpeechType = { start: 1, audio: 2, end: 3, discard: 4 } as const
export type SpeechType = (typeof SpeechType)[keyof typeof SpeechType]

export interface SpeechFrame {
  type: SpeechType
  token: number
  payload: Uint8Array
}

const MAGIC = 0x01020304
const HEADER = 20
const MOST_BYTES = 1024 * 1024

/** Only the low 32 bits of `token` travel. */
export function writeSpeechFrame({ type, token, payload }: SpeechFrame): Bytes {
  const header = new DataView(new ArrayBuffer(HEADER))
  const numbers = [MAGIC, payload.length + HEADER, type, token, payload.length]
  numbers.forEach((number, i) => header.setUint32(4 * i, number))
  return join([new Uint8Array(header.buffer), payload])
}

/** Gives nothing for a frame whose sizes don't fit, or that is larger than speech can be. */
export function readSpeechFrame(frame: Uint8Array): SpeechFrame | undefined {
  if (frame.length < HEADER || frame.length > HEADER + MOST_BYTES) return undefined
  const header = new DataView(frame.buffer, frame.byteOffset, HEADER)
  const [magic, total, type, token, size] = [0, 4, 8, 12, 16].map((at) => header.getUint32(at))
  if (magic !== MAGIC || total !== frame.length || size !== frame.length - HEADER) return undefined
  return isSpeechType(type) ? { type, token: token!, payload: frame.subarray(HEADER) } : undefined
}

const isSpeechType = (type: unknown): type is SpeechType => Object.values<unknown>(SpeechType).includes(type)
