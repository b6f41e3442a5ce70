import { onBeforeUnmount, onMounted, shallowRef, watchEffect, type ShallowRef } from 'vue'
import type { Cancel } from '#app/base/lifetime.ts'
import { isCalm } from '../motion.ts'
import { isInFront } from '../navigation/entry.ts'
import { useEntryOrNull } from '../navigation/inject.ts'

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

/** One clock for all effects; the browser stops it while the app is hidden. */
function follow(step: Step): Cancel {
  steps.add(step)
  request ||= requestAnimationFrame(tick)
  return () => steps.delete(step)
}

const isResting = shallowRef(isCalm())
matchMedia('(prefers-reduced-motion: reduce)').addEventListener('change', () => (isResting.value = isCalm()))

/** Lets something run while the element can be seen: not under another page, not scrolled away, nor for whoever wants less motion. */
export function whileSeen(element: Readonly<ShallowRef<HTMLElement | null>>, run: () => Cancel) {
  const entry = useEntryOrNull()
  const isOnScreen = shallowRef(false)
  const observer = new IntersectionObserver((seen) => (isOnScreen.value = seen.at(-1)!.isIntersecting))
  onMounted(() => observer.observe(element.value!))
  onBeforeUnmount(() => observer.disconnect())
  watchEffect((onCleanup) => {
    if (isOnScreen.value && !isResting.value && (!entry || isInFront(entry))) onCleanup(run())
  })
}

/** Calls for every frame in which the element can be seen. */
export const useFrames = (element: Readonly<ShallowRef<HTMLElement | null>>, step: Step) =>
  whileSeen(element, () => follow(step))
