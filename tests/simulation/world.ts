type Cancel = () => void

interface Event {
  time: number
  order: number
  run: () => void
}

/** One time and one source of chance for everything: the same seed always gives the same run. */
export class World {
  /** Milliseconds since the epoch. */
  time = Date.UTC(2024, 2, 5, 8)
  private state: number
  private events: Event[] = []
  private count = 0

  constructor(seed: number) {
    this.state = seed
  }

  /** 0 ≤ x < 1 */
  random = () => {
    this.state = (this.state + 0x6d2b79f5) | 0
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }

  below = (limit: number) => Math.floor(this.random() * limit)
  chance = (probability: number) => this.random() < probability
  pick = <T>(list: readonly T[]): T => list[this.below(list.length)]!

  after = (milliseconds: number, run: () => void): Cancel => {
    const event = { time: this.time + Math.max(milliseconds, 0), order: this.count++, run }
    this.insert(event)
    return () => {
      event.run = () => {}
    }
  }

  /** Lets this much time pass, with everything that happens in it. */
  async pass(milliseconds: number) {
    const end = this.time + milliseconds
    await settled()
    while (this.events.length && this.events.at(-1)!.time <= end) {
      const { time, run } = this.events.pop()!
      this.time = time
      run()
      await settled()
    }
    this.time = end
  }

  /** Kept in order, the next one last. */
  private insert(event: Event) {
    let [low, high] = [0, this.events.length]
    while (low < high) {
      const middle = (low + high) >>> 1
      const other = this.events[middle]!
      if (other.time > event.time || (other.time === event.time && other.order > event.order)) low = middle + 1
      else high = middle
    }
    this.events.splice(low, 0, event)
  }
}

/** Everything but timers ends within one turn. */
const settled = () => new Promise((done) => setImmediate(done))
