import { onBeforeUnmount, onMounted, shallowRef, watchEffect, type ShallowRef } from 'vue'
import type { Cancel } from '#app/base/lifetime.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { isCalm } from '../motion.ts'
import { isInFront } from '../navigation/entry.ts'
import { useEntryOrNull } from '../navigation/inject.ts'
import { follow, type Step } from './follow-frames.ts'

const shouldRest = () => isCalm() || lifecycle.value === 'paused'
const isResting = shallowRef(shouldRest())
const look = () => (isResting.value = shouldRest())
matchMedia('(prefers-reduced-motion: reduce)').addEventListener('change', look)
lifecycle.onChange(look)

/**
 * Lets something run while the element can be seen: not under another page or app, not scrolled away, nor for whoever
 * wants less motion.
 */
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
