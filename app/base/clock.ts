import type { Cancel } from './lifetime.ts'

/** The only source of time. Tests and the sync simulation set their own. */
export interface Clock {
  /** Milliseconds since the epoch, with microseconds as the fraction. */
  now(): number
  after(milliseconds: number, run: () => void): Cancel
}

const realClock: Clock = {
  now: () => performance.timeOrigin + performance.now(),
  after(milliseconds, run) {
    const timer = setTimeout(run, milliseconds)
    return () => clearTimeout(timer)
  },
}

let current = realClock

export const clock = {
  now: () => current.now(),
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

export function setClock(clock: Clock = realClock) {
  current = clock
}
