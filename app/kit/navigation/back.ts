import type { Cancel } from '#app/base/lifetime.ts'
import { isInFront, isLastPage, type Entry } from './entry.ts'
import { goToStart, isAtStart } from './routes.ts'
import { topEntry } from './stack.ts'

const callbacks = new Set<() => boolean>()

/**
 * What lies above the pages hears the back button first; answering true keeps it from the pages. What is part of a page
 * hears it only while nothing lies on that page.
 */
export function onBackPress(callback: () => boolean, page?: Entry): Cancel {
  const hear = () => (!page || isInFront(page)) && callback()
  callbacks.add(hear)
  return () => callbacks.delete(hear)
}

/** The system's back button. False: nothing is left to go back to, the system may leave the app. */
export async function systemBack() {
  if ([...callbacks].reverse().some((callback) => callback())) return true
  if (isAtStart()) return false
  const top = topEntry()!
  if (!(await top.mayClose()) || !top.isOpen) return true
  if (isLastPage()) goToStart()
  else top.close()
  return true
}
