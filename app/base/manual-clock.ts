import type { Clock } from './clock.ts'
import type { Cancel } from './lifetime.ts'

interface Timer {
  due: number
  run: () => void
}

/** Stands still until a test or the simulation moves it: `setClock(new ManualClock('2024-03-05T08:00'))`. */
export class ManualClock implements Clock {
  private time: number
  private setBackBy = 0
  private timers = new Set<Timer>()

  /** An ISO time; without a zone, as this device's clocks show it. */
  constructor(start: string) {
    this.time = Date.parse(start)
  }

  now = () => this.time - this.setBackBy
  steady = () => this.time

  /** As the phone's user does in its settings. */
  setBack(milliseconds: number) {
    this.setBackBy += milliseconds
  }

  after(milliseconds: number, run: () => void): Cancel {
    const timer = { due: this.time + milliseconds, run }
    this.timers.add(timer)
    return () => this.timers.delete(timer)
  }

  /** Runs the timers that fall due, each at its time, and what follows from them. */
  async advance(milliseconds: number) {
    const end = this.time + milliseconds
    for (let next = this.next(end); next; next = this.next(end)) {
      this.timers.delete(next)
      this.time = Math.max(this.time, next.due)
      next.run()
      await settled()
    }
    this.time = end
  }

  private next(end: number) {
    const due = [...this.timers].filter((timer) => timer.due <= end)
    return due.sort((a, b) => a.due - b.due)[0]
  }
}

const settled = () => new Promise((done) => setTimeout(done))
