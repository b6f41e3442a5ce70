/*
 * Feeds a 440 Hz tone to the recorder in place of a microphone, joins the chunks it delivers and
 * checks their length, their pitch and that the tracks have ended.
 */
import { expect, test } from 'vitest'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'

test('the microphone is heard as 16-bit samples, 16,000 a second, to the last one', async () => {
  const { page } = await openPhone(sources)
  const recorder = await loadModule<typeof import('./recorder.ts')>(page, '/app/platform/recorder.ts')
  const heard = await recorder.evaluate(async ({ startRecording }) => {
    const context = new AudioContext()
    const tone = new OscillatorNode(context, { frequency: 440 })
    const microphone = new MediaStreamAudioDestinationNode(context)
    tone.connect(microphone)
    tone.start()
    navigator.mediaDevices.getUserMedia = async () => microphone.stream

    const chunks: Uint8Array<ArrayBuffer>[] = []
    const recording = await startRecording((chunk) => chunks.push(chunk))
    await new Promise((done) => setTimeout(done, 1250))
    await recording.stop()
    const samples = new Int16Array(await new Blob(chunks).arrayBuffer())
    // The last half second, so that a lost or silent tail shows in the count of waves.
    const loud = samples.slice(-8000)
    const isFree = microphone.stream.getTracks().every(({ readyState }) => readyState === 'ended')
    // Counts each rise through zero, one per wave: 440 a second for 0.5 seconds makes 220.
    const waves = loud.filter((sample, i) => sample >= 0 && loud[i - 1]! < 0).length
    return { seconds: samples.length / 16000, waves, isFree }
  })
  expect(heard.seconds).toBeGreaterThan(1)
  expect(heard.seconds).toBeLessThan(1.5)
  // A precision of -1 allows a difference of less than 5.
  expect(heard.waves).toBeCloseTo(220, -1)
  expect(heard.isFree).toBe(true)
})
