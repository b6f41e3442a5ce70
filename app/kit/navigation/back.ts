import type { Cancel } from '#app/base/lifetime.ts'
import { isLastPage } from './entry.ts'
import { goToStart, isAtStart } from './routes.ts'
import { topEntry } from './stack.ts'

const callbacks = new Set<() => boolean>()

/** What lies above the pages hears the back button first; answering true keeps it from the pages. */
export function onBackPress(callback: () => boolean): Cancel {
  callbacks.add(callback)
  return () => callbacks.delete(callback)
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
