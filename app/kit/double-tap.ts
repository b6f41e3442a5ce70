import { clock } from '#app/base/clock.ts'

const longest = 300

/** Whoever taps twice to open something doesn't mean to close it again: call this as it opens. */
export function afterDoubleTap(close: () => unknown) {
  const opened = clock.now()
  return () => void (clock.now() - opened > longest && close())
}
