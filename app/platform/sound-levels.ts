/** So many samples of a second are enough to draw a sound, and an hour of them fits into memory. */
const sampleRate = 8000

/** How loud the parts of a recording are, 0 to 1, beside its loudest. Fails for what the browser can't read. */
export async function soundLevels(recording: Blob, count: number): Promise<readonly number[]> {
  const context = new OfflineAudioContext(1, 1, sampleRate)
  const samples = (await context.decodeAudioData(await recording.arrayBuffer())).getChannelData(0)
  const width = samples.length / count
  const levels = Array.from({ length: count }, (_, part) => loudest(samples.subarray(part * width, (part + 1) * width)))
  const peak = Math.max(...levels)
  return levels.map((level) => (peak ? level / peak : 0))
}

const loudest = (samples: Float32Array) => samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0)
