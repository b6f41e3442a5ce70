/*
 * Moves numbers of an object to their targets frame by frame, quickly at first and ever more
 * slowly, and hands back a way to stop where they are.
 */
import type { Cancel } from '#app/base/lifetime.ts'
import { clamp } from '#app/base/numbers.ts'
import { isCalm } from '#app/kit/motion.ts'

/** Leads the object's numbers to others. A finger may stop them anywhere and go on from there. */
export function glide<Name extends string>(
  object: { [key in Name]: number },
  target: Record<Name, number>,
  duration = 300,
): Cancel {
  const names = Object.keys(target) as Name[]
  const start = names.map((name) => object[name])
  const draw = (share: number) => {
    // The share of the way still to go: at half the time 0.125, so from 0 to 100 the number is
    // already at 87.5.
    const left = (1 - share) ** 3
    const values = names.map((name, i) => [name, target[name] + (start[i]! - target[name]) * left])
    Object.assign(object, Object.fromEntries(values))
  }
  if (isCalm()) {
    draw(1)
    return () => {}
  }
  const begun = performance.now()
  const step = (now: number) => {
    // A frame's time may lie slightly before `begun`, and the last one past the end; clamped, the
    // last draw hits the target exactly.
    const share = clamp((now - begun) / duration, 0, 1)
    draw(share)
    if (share < 1) frame = requestAnimationFrame(step)
  }
  let frame = requestAnimationFrame(step)
  return () => cancelAnimationFrame(frame)
}
