import type { Cancel } from './lifetime.ts'

/** The only source of time. Tests and the sync simulation set their own. */
export interface Clock {
  /** Milliseconds since the epoch, with microseconds as the fraction. */
  now(): number
  /** Milliseconds that nobody can set back; they may stand still while the phone sleeps. */
  steady(): number
  after(milliseconds: number, run: () => void): Cancel
}

let origin = performance.timeOrigin

/** `performance.now` stands still while a phone sleeps, so it only adds the microseconds to `Date.now`. */
function preciseNow() {
  const wall = Date.now()
  const elapsed = performance.now()
  if (Math.abs(wall - origin - elapsed) > 2) origin = wall - elapsed
  return origin + elapsed
}

const realClock: Clock = {
  now: preciseNow,
  steady: () => performance.now(),
  after(milliseconds, run) {
    const timer = setTimeout(run, milliseconds)
    return () => clearTimeout(timer)
  },
}

let current = realClock
let lastTick = 0

export const clock = {
  now: () => current.now(),
  /** Microseconds since the epoch, later with every call; only a clock that was set back takes it back. */
  tick() {
    const now = Math.floor(current.now() * 1000)
    const isSetBack = now < lastTick - 1_000_000
    lastTick = isSetBack ? now : Math.max(now, lastTick + 1)
    return lastTick
  },
  after: (milliseconds: number, run: () => void): Cancel => current.after(milliseconds, run),
  every(milliseconds: number, run: () => void): Cancel {
    let cancel = current.after(milliseconds, function again() {
      cancel = current.after(milliseconds, again)
      run()
    })
    return () => cancel()
  },
  sleep: (milliseconds: number) => new Promise<void>((done) => void current.after(milliseconds, done)),
}

/** Answers how much time has passed, by whichever clock says more; one that was set back says nothing. */
export function stopwatch(): () => number {
  const [start, steadyStart] = [current.now(), current.steady()]
  return () => {
    const elapsed = current.now() - start
    return elapsed < 0 ? Infinity : Math.max(elapsed, current.steady() - steadyStart)
  }
}

export function setClock(clock: Clock = realClock) {
  current = clock
  lastTick = 0
}
