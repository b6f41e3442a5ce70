import { timesADay } from './limits.ts'
import { refuseUnless } from './refusal.ts'
import type { World } from './world.ts'

const day = 86_400_000

interface Limit {
  byOne?: number
  fromAddress?: number
  inAll?: number
}

interface Doer {
  one?: string
  /** Without it only the one counts: what strangers do locks out nobody who is known. */
  address?: string
}

/** Counts what can be tried again and again. In memory, as a refused request leaves nothing in the database. */
export class Tries {
  private readonly counts = new Map<string, { times: number; ends: number }>()
  private readonly world: World

  constructor(world: World) {
    this.world = world
  }

  /** Refuses what was done too often, or counts it; what it answers takes that back when the try was right. */
  count(what: keyof typeof timesADay, { one, address }: Doer) {
    const most: Limit = timesADay[what]
    const counted: [name: string, most?: number][] = [[`${what} by ${one}`, most.byOne]]
    if (address !== undefined) counted.push([`${what} from ${address}`, most.fromAddress], [what, most.inAll])
    const isFree = counted.every(([name, most = Infinity]) => this.timesOf(name) < most)
    refuseUnless(isFree, '尝试次数过多，请稍后再试')
    for (const [name] of counted) this.add(name, 1)
    return () => counted.forEach(([name]) => this.add(name, -1))
  }

  /** Gives how often it was done within a day. */
  add(name: string, times: number) {
    this.forgetOld()
    const count = this.counts.get(name) ?? { times: 0, ends: this.world.now() + day }
    count.times += times
    this.counts.set(name, count)
    return count.times
  }

  private timesOf(name: string) {
    this.forgetOld()
    return this.counts.get(name)?.times ?? 0
  }

  /** They lie in the order in which they end. */
  private forgetOld() {
    const now = this.world.now()
    for (const [name, { ends }] of this.counts) {
      if (ends > now) return
      this.counts.delete(name)
    }
  }
}
