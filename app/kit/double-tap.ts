import { clock } from '#app/base/clock.ts'

const longest = 300

/** Whoever taps twice to open something doesn't mean to close it again: call this as it opens. */
export function afterDoubleTap(close: () => unknown) {
  const opened = clock.now()
  return () => void (clock.now() - opened > longest && close())
}

/** Whoever taps twice to close something means nothing that lies below it: call this as it leaves. */
export function catchDoubleTap(leaving: Element) {
  const shield = document.createElement('div')
  Object.assign(shield.style, { position: 'absolute', inset: '0' })
  leaving.after(shield)
  clock.after(longest, () => shield.remove())
}
