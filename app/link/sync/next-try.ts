import { add, millisecondsBetween, now, type WallTime } from '#app/base/time.ts'

/** Ever more rarely: after as long as it has waited already since its last change, within these milliseconds. */
export function nextTry({ updatedAt = now() }: { updatedAt?: WallTime }, shortest: number, longest: number) {
  const milliseconds = Math.round(Math.min(Math.max(millisecondsBetween(updatedAt, now()), shortest), longest))
  return add(now(), { milliseconds })
}
