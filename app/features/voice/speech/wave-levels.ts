const bars = 25
const silence: readonly number[] = Array(bars).fill(0)
const faintest = 0.25

const mean = (samples: Int16Array) => samples.reduce((sum, sample) => sum + Math.abs(sample), 0) / (samples.length || 1)

/** How loud the parts of a piece of sound are, 0 to 1, beside its loudest. */
export function convertToSamples({ buffer, byteOffset, byteLength }: Uint8Array<ArrayBuffer>): readonly number[] {
  const samples = new Int16Array(buffer, byteOffset, byteLength >> 1)
  if (mean(samples) < 100) return silence
  const width = samples.length / bars
  const levels = silence.map((_, bar) => mean(samples.subarray(bar * width, (bar + 1) * width)))
  const loudest = Math.max(...levels)
  return levels.map((level) => (level < faintest * loudest ? 0 : level / loudest))
}
