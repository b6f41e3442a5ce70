import type { World } from './world.ts'

/**
 * One thread serves everybody. Each user gets one turn after the other, however much he asks for at once, and between
 * two turns whatever else has come is taken in. What takes long asks for several.
 */
export class Turns {
  private readonly waiting = new Map<number, (() => void)[]>()
  private isGoing = false
  private readonly world: World

  constructor(world: World) {
    this.world = world
  }

  /** It lasts until the user's work next waits for something. */
  take(userId: number) {
    return new Promise<void>((begin) => {
      this.waiting.set(userId, [...(this.waiting.get(userId) ?? []), begin])
      if (!this.isGoing) void this.go()
    })
  }

  /** The next turn comes after as much time as the last one took: what others ask for has several short steps. */
  private async go() {
    this.isGoing = true
    for (let start = performance.now(); this.waiting.size; ) {
      await this.world.pause(performance.now() - start)
      start = performance.now()
      const [[userId, [begin, ...others]]] = this.waiting as unknown as [[number, (() => void)[]]]
      this.waiting.delete(userId)
      if (others.length) this.waiting.set(userId, others)
      begin!()
    }
    this.isGoing = false
  }
}
