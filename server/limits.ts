import type { World } from './world.ts'

const forgetAt = 10_000

/** Counts what was done lately; in memory, as a refused request leaves nothing in the database. */
export class Limits {
  private times = new Map<string, number[]>()
  private readonly world: World

  constructor(world: World) {
    this.world = world
  }

  /** Whether `what` was counted `limit` times within the last `minutes`. */
  reached(what: string, limit: number, minutes: number) {
    const since = this.world.now() - minutes * 60_000
    return (this.times.get(what) ?? []).filter((time) => time > since).length >= limit
  }

  count(what: string) {
    if (this.times.size >= forgetAt) this.times.delete(this.times.keys().next().value!)
    const times = this.times.get(what) ?? []
    this.times.delete(what)
    this.times.set(what, [...times.slice(-100), this.world.now()])
  }
}
