import type { World } from './world.ts'

/** Milliseconds after which whoever has much to do asks for another turn. */
export const longestPiece = 10

/**
 * One thread serves everybody. Each user gets one turn after the other, however much he asks for at once, and between
 * two turns whatever else has come is taken in. What takes long asks for several.
 */
export class Turns {
  /** Those who ask, in the order of their next turns. */
  private readonly queue: Asker[] = []
  /** Who rests stands here alone. */
  private readonly waiting = new Map<Asker, (() => void)[]>()
  private isGoing = false
  private readonly world: World

  constructor(world: World) {
    this.world = world
  }

  /** It lasts until the work next waits for something. */
  take(asker: Asker) {
    return new Promise<void>((begin) => {
      const own = this.waiting.get(asker)
      if (own) return void own.push(begin)
      this.waiting.set(asker, [begin])
      this.enqueue(asker)
    })
  }

  private enqueue(asker: Asker) {
    this.queue.push(asker)
    if (!this.isGoing) void this.go()
  }

  private async go() {
    this.isGoing = true
    while (this.queue.length) {
      const asker = this.queue.shift()!
      const start = this.world.steady()
      this.waiting.get(asker)!.shift()!()
      await this.world.pause(0)
      void this.rest(asker, this.world.steady() - start)
    }
    this.isGoing = false
  }

  /** For as long as his turn took: what others ask for has several short steps. */
  private async rest(asker: Asker, milliseconds: number) {
    await this.world.pause(milliseconds)
    if (this.waiting.get(asker)!.length) this.enqueue(asker)
    else this.waiting.delete(asker)
  }
}

/** A user, what goes to his phones, or the address from which a stranger comes. */
type Asker = string | number
