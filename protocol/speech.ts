import { type Bytes, join } from './bytes.ts'

export const SpeechType = { start: 1, audio: 2, end: 3, discard: 4 } as const
export type SpeechType = (typeof SpeechType)[keyof typeof SpeechType]

/** Phones know this text: asking again wouldn't help. */
export const unheardInPrivate = '私密的录音不会交给智能服务，请写下来'

export interface SpeechFrame {
  type: SpeechType
  token: number
  payload: Uint8Array
}

const magicNumber = 0x01020304
const headerLength = 20
const mostBytes = 1024 * 1024

/** Only the low 32 bits of `token` travel. */
export function writeSpeechFrame({ type, token, payload }: SpeechFrame): Bytes {
  const header = new DataView(new ArrayBuffer(headerLength))
  const numbers = [magicNumber, payload.length + headerLength, type, token, payload.length]
  numbers.forEach((number, i) => header.setUint32(4 * i, number))
  return join([new Uint8Array(header.buffer), payload])
}

/** Gives nothing for a frame whose sizes don't fit, or that is larger than speech can be. */
export function readSpeechFrame(frame: Uint8Array): SpeechFrame | undefined {
  if (frame.length < headerLength || frame.length > headerLength + mostBytes) return undefined
  const header = new DataView(frame.buffer, frame.byteOffset, headerLength)
  const [magic, total, type, token, size] = [0, 4, 8, 12, 16].map((at) => header.getUint32(at))
  if (magic !== magicNumber || total !== frame.length || size !== frame.length - headerLength) return undefined
  return isSpeechType(type) ? { type, token: token!, payload: frame.subarray(headerLength) } : undefined
}

const isSpeechType = (type: unknown): type is SpeechType => Object.values<unknown>(SpeechType).includes(type)
