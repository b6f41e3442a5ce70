/*
 * Records a second of tone in a page, measures its length, then plays it through two players that
 * log each state they enter into one shared list. Both modules load into the same page, since the
 * recording is passed on as a blob URL made there.
 */
import { expect, test } from 'vitest'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'

type Player = typeof import('./player.ts')
type Durations = typeof import('./media-duration.ts')

test('one recording sounds at a time, and one made by a browser has a length', async () => {
  const { page } = await openPhone(sources)
  const player = await loadModule<Player>(page, '/app/platform/player.ts')
  const durations = await loadModule<Durations>(page, '/app/platform/media-duration.ts')
  const url = await page.evaluate(async () => {
    const context = new AudioContext()
    const tone = new OscillatorNode(context)
    const target = new MediaStreamAudioDestinationNode(context)
    tone.connect(target)
    tone.start()
    const recorder = new MediaRecorder(target.stream)
    recorder.start()
    setTimeout(() => recorder.stop(), 1000)
    // Started without a time slice, the recorder gives its data in one piece after `stop`, so the
    // first event holds the whole recording.
    const { data } = await new Promise<BlobEvent>((done) => (recorder.ondataavailable = done))
    return URL.createObjectURL(data)
  })
  const length = await durations.evaluate(({ mediaDuration }, url) => mediaDuration(url), url)
  expect(length).toBeGreaterThan(100)
  // The upper bound also rejects Infinity, which a browser may report for a recording whose header
  // has no length.
  expect(length).toBeLessThan(60_000)

  const heard = await player.evaluate(async ({ AudioPlayer }, url) => {
    const heard: string[] = []
    const { promise: end, resolve } = Promise.withResolvers<void>()
    const first = new AudioPlayer({ state: (state) => heard.push(`first ${state}`) })
    const second = new AudioPlayer({
      state: (state) => (heard.push(`second ${state}`), state === 'completed' && resolve()),
    })
    await first.play(url)
    await second.play(url)
    await end
    await second.play(url)
    // `stop` enters its state at once; the pause event that follows finds `stopped` and adds no
    // further entry.
    second.stop()
    await first.play('/nothing').catch(() => heard.push('refused'))
    return heard
  }, url)
  expect(heard).toEqual([
    'first playing',
    'first paused',
    'second playing',
    'second completed',
    'second playing',
    'second stopped',
    'refused',
  ])
})
