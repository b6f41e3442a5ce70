/** Phones go by the type, not by the name's ending. */
export function musicAt(path: string) {
  if (path !== '/mstatic/music/xinkong.mp3') return undefined
  return { type: 'audio/wav', read: async () => (loop ??= asWave(compose())) }
}

let loop: Buffer | undefined

const rate = 12_000
/** Seconds from one chord to the next; each swells and fades over twice as many. */
const pace = 6
/** In half tones above the second C of a piano. */
const chords = [
  [24, 31, 35, 40],
  [21, 28, 36, 40],
  [17, 24, 33, 40],
  [19, 26, 35, 38],
]

/** Soft chords that pass into each other, the last one into the first. */
function compose() {
  const samples = new Float32Array(chords.length * pace * rate)
  const length = 2 * pace * rate
  for (const [index, chord] of chords.entries()) {
    for (const tone of chord) {
      const turn = (2 * Math.PI * 65.406 * 2 ** (tone / 12)) / rate
      for (let at = 0; at < length; at++) {
        const swell = Math.sin((Math.PI * at) / length) ** 2
        samples[(index * pace * rate + at) % samples.length]! += 0.08 * swell * Math.sin(turn * at)
      }
    }
  }
  return samples
}

/** One channel of 16 bits. */
function asWave(samples: Float32Array) {
  const header = Buffer.alloc(44)
  header.write('RIFF')
  header.write('WAVEfmt ', 8)
  header.write('data', 36)
  header.writeUInt32LE(36 + 2 * samples.length, 4)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(1, 20)
  header.writeUInt16LE(1, 22)
  header.writeUInt32LE(rate, 24)
  header.writeUInt32LE(2 * rate, 28)
  header.writeUInt16LE(2, 32)
  header.writeUInt16LE(16, 34)
  header.writeUInt32LE(2 * samples.length, 40)
  return Buffer.concat([header, Buffer.from(Int16Array.from(samples, (sample) => sample * 32_767).buffer)])
}
