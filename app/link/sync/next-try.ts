import { clamp } from '#app/base/numbers.ts'
import { add, millisecondsBetween, now, type WallTime } from '#app/base/time.ts'
import { or, type Tests } from '#app/store/condition.ts'

/** Ever more rarely: after as long as it has waited already since its last change, within these milliseconds. */
export function nextTry({ updatedAt = now() }: { updatedAt?: WallTime }, shortest: number, longest: number) {
  const milliseconds = Math.round(clamp(millisecondsBetween(updatedAt, now()), shortest, longest))
  return add(now(), { milliseconds })
}

/** What is counted for an hour waits longest, but for files that were refused. */
const longestWait = { minutes: 62 }

/** A time beyond the longest wait comes from a clock that has been put right since. */
export const isDue = ({ syncAt }: Tests<{ syncAt?: WallTime }, 'syncAt'>, longest: object = longestWait) =>
  or(syncAt.below(now()), syncAt.above(add(now(), longest)))
