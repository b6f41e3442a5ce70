import type { Bytes } from './bytes.ts'

const samplesASecond = 16_000
const bytesASample = 2
/** Of speech, as it travels. */
export const bytesASecond = samplesASecond * bytesASample

/** Stands before 16-bit samples of one channel, and makes them a file. */
export function waveHeader(length: number): Bytes {
  const header = new DataView(new ArrayBuffer(44))
  const text = (at: number, name: string) => [...name].forEach((_, i) => header.setUint8(at + i, name.charCodeAt(i)))
  const number = (at: number, value: number) => header.setUint32(at, value, true)
  text(0, 'RIFF')
  number(4, 36 + length)
  text(8, 'WAVEfmt ')
  number(16, 16)
  header.setUint16(20, 1, true)
  header.setUint16(22, 1, true)
  number(24, samplesASecond)
  number(28, bytesASecond)
  header.setUint16(32, bytesASample, true)
  header.setUint16(34, 8 * bytesASample, true)
  text(36, 'data')
  number(40, length)
  return new Uint8Array(header.buffer)
}
