/*
 * Plays the introduction on a clock set by hand, with long gaps between frames. It checks that
 * progress depends on the time that has passed and not on the number of frames, and that no gap
 * can jump over the question.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { make } from '#app/kit/controller.ts'
import { emotions } from './emotions.ts'
import { HeartSpaceController } from './heart-space-controller.ts'

vi.mock('#app/platform/player.ts', () => ({ AudioPlayer: class { play() {} pause() {} release() {} } }))

let clock: ManualClock
beforeEach(() => setClock((clock = new ManualClock('2024-03-05T08:00'))))

/** So much time passes between two frames, as on a hidden page. */
async function pass(milliseconds: number) {
  // The negative amount puts the clock forward, and the advance by 16 then lets a single frame
  // run.
  clock.setBack(-milliseconds)
  await clock.advance(16)
}

test('the introduction waits at its question, however long nobody has looked, and goes on from there', async () => {
  const space = make(HeartSpaceController)
  const state = () => [Number(space.progress.toFixed(2)), space.page, space.isWaitingForEmotion]
  await pass(11_400)
  expect(state()).toEqual([0.3, 1, false])
  await pass(3_600_000)
  expect(state()).toEqual([0.59, 1, true])
  space.chooseEmotion(emotions[2]!)
  // A choice alone moves nothing: the frames have stopped at the question, and only goOn starts
  // them again.
  await pass(5000)
  expect(state()).toEqual([0.59, 1, true])
  space.goOn()
  await pass(1300)
  expect(state()).toEqual([0.66, 2, false])
  // More than what is left, so the time is held at 1.
  await pass(20_000)
  expect(state()).toEqual([1, 2, false])
  space.close()
})
