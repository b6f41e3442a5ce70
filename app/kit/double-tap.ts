import { clock } from '#app/base/clock.ts'

/** Milliseconds. */
export const longestDoubleTap = 350

/**
 * Whoever taps twice to open something doesn't mean to close it again: call this as it opens. `delay` is how many
 * milliseconds after a tap it is told of.
 */
export function afterDoubleTap(close: () => unknown, delay = 0) {
  const opened = clock.now()
  return () => void (clock.now() - opened > longestDoubleTap + delay && close())
}

/** Whoever taps twice to close something means nothing that lies below it: call this as it leaves. */
export function catchDoubleTap(leaving: Element) {
  const shield = document.createElement('div')
  shield.className = 'shield'
  Object.assign(shield.style, { position: 'absolute', inset: '0' })
  leaving.after(shield)
  clock.after(longestDoubleTap, () => shield.remove())
}

/** The same where the page below may be scrolled at once: only a second tap in the place of the first is refused. */
export function refuseSecondTap(first: MouseEvent) {
  const refusing = new AbortController()
  const refuse = (tap: MouseEvent) => isSecond(tap, first) && tap.stopImmediatePropagation()
  window.addEventListener('click', refuse, { capture: true, signal: refusing.signal })
  clock.after(longestDoubleTap, () => refusing.abort())
}

const isSecond = (tap: MouseEvent, first: MouseEvent) =>
  tap.timeStamp - first.timeStamp < longestDoubleTap && Math.hypot(tap.clientX - first.clientX, tap.clientY - first.clientY) < 30
