import type { Chance } from './chance.ts'

const rate = 8000
/** Any of them sound well after any other. */
const notes = [262, 294, 330, 392, 440, 523]

/** Somebody hums a few notes: a recording in the simplest form that browsers play. */
export function hum(chance: Chance, seconds: number) {
  const file = new Uint8Array(44 + seconds * rate * 2)
  const data = new DataView(file.buffer)
  writeHeader(data, seconds * rate * 2)
  const melody = Array.from({ length: seconds * 2 }, () => chance.pick(notes))
  for (let index = 0; index < seconds * rate; index++)
    data.setInt16(
      44 + index * 2,
      7000 * loudness(index) * wave(index, melody[Math.floor((index * 2) / rate)]!),
      true,
    )
  return file
}

/** Each note lasts half a second, and begins and ends softly. */
const loudness = (index: number) => Math.sin((Math.PI * (index % (rate / 2))) / (rate / 2))

function wave(index: number, frequency: number) {
  const angle = (2 * Math.PI * frequency * index) / rate
  return 0.8 * Math.sin(angle) + 0.2 * Math.sin(2 * angle)
}

function writeHeader(data: DataView, length: number) {
  const text = (offset: number, value: string) =>
    [...value].forEach((letter, index) => data.setUint8(offset + index, letter.charCodeAt(0)))
  text(0, 'RIFF')
  data.setUint32(4, 36 + length, true)
  text(8, 'WAVEfmt ')
  data.setUint32(16, 16, true)
  data.setUint16(20, 1, true)
  data.setUint16(22, 1, true)
  data.setUint32(24, rate, true)
  data.setUint32(28, rate * 2, true)
  data.setUint16(32, 2, true)
  data.setUint16(34, 16, true)
  text(36, 'data')
  data.setUint32(40, length, true)
}
