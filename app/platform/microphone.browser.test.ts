/*
 * Replaces the page's microphone with a generated 440 Hz tone and records it through the real
 * worklet, then measures the length of the waves in the samples that arrive. It also checks that
 * stopping ends the tracks of the stream.
 */
import { expect, test } from 'vitest'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'

test('the microphone is heard as 16-bit samples, 16,000 a second', async () => {
  const { page } = await openPhone(sources)
  const recorder = await loadModule<typeof import('./microphone.ts')>(page, '/app/platform/microphone.ts')
  const heard = await recorder.evaluate(async ({ startRecording }) => {
    const context = new AudioContext()
    const tone = new OscillatorNode(context, { frequency: 440 })
    const microphone = new MediaStreamAudioDestinationNode(context)
    tone.connect(microphone)
    tone.start()
    navigator.mediaDevices.getUserMedia = async () => microphone.stream

    const chunks: Uint8Array<ArrayBuffer>[] = []
    const { promise: hasHeardEnough, resolve } = Promise.withResolvers<void>()
    // push returns the new length, so the tenth chunk, one second of sound, ends the wait.
    const recording = await startRecording((chunk) => chunks.push(chunk) === 10 && resolve())
    await hasHeardEnough
    await recording.stop()
    const samples = new Int16Array(await new Blob(chunks).arrayBuffer())
    // A wave starts where a sample below zero is followed by one that isn't; the middle distance
    // between starts ignores odd ones at the edges.
    const rises = [...samples.keys()].filter((i) => samples[i]! >= 0 && samples[i - 1]! < 0)
    const waves = rises.slice(1).map((rise, i) => rise - rises[i]!).sort((a, b) => a - b)
    const isFree = microphone.stream.getTracks().every(({ readyState }) => readyState === 'ended')
    return { wave: waves[waves.length >> 1], isFree }
  })
  // 16,000 / 440 is about 36.4 and the tolerance 0.5, so of whole numbers only 36 passes.
  expect(heard.wave).toBeCloseTo(16_000 / 440, 0)
  expect(heard.isFree).toBe(true)
})
