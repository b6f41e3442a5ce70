import type { Cancel } from '#app/base/lifetime.ts'

/** Hears how many sixtieths of a second have passed, so that effects go at one speed on every screen. */
export type Step = (frames: number) => void

/** What stood still for a while goes on from where it was. */
const mostFrames = 4

const steps = new Set<Step>()
let last = 0
let request = 0

function tick(now: number) {
  const frames = Math.min(((now - last) * 60) / 1000, mostFrames)
  last = now
  for (const step of steps) step(frames)
  request = steps.size ? requestAnimationFrame(tick) : 0
}

/** One clock for all effects of a thread. */
export function follow(step: Step): Cancel {
  steps.add(step)
  request ||= requestAnimationFrame(tick)
  return () => steps.delete(step)
}
