import { type Limit, textsADay, timesADay } from './limits.ts'
import { refuseUnless } from './refusal.ts'
import type { World } from './world.ts'

const day = 86_400_000

/** The user himself on one of his devices, or somebody who may be anybody. */
type Doer = { ownDevice: number } | { one?: string | number; address?: string }

/** Counts what can be tried again and again. In memory, as a refused request leaves nothing in the database. */
export class Tries {
  private readonly counts = new Map<string, { times: number; ends: number }>()
  private readonly world: World

  constructor(world: World) {
    this.world = world
  }

  /** Refuses what was done too often, or counts it; what it answers takes that back when the try was right. */
  count(what: keyof typeof timesADay, doer: Doer) {
    const limit: Limit = timesADay[what]
    const counted: [name: string, most?: number][] =
      'ownDevice' in doer
        ? [[`${what} on ${doer.ownDevice}`, limit.onOwnDevice]]
        : [
            [`${what} by ${doer.one}`, limit.byOne],
            [`${what} from ${doer.address}`, limit.fromAddress],
            [what, limit.inAll],
          ]
    const isFree = counted.every(([name, most = Infinity]) => this.timesOf(name) < most)
    refuseUnless(isFree, '尝试次数过多，请稍后再试')
    for (const [name] of counted) this.add(name, 1)
    return () => counted.forEach(([name]) => this.add(name, -1))
  }

  /** Refuses a user's texts when they are too many. */
  countTexts(userId: number, length: number) {
    refuseUnless(this.add(`texts of ${userId}`, length) <= textsADay, '今天上传的内容过多，请明天再试')
  }

  /** Gives how often it was done within a day. */
  add(name: string, times: number) {
    this.forgetOld()
    const count = this.counts.get(name) ?? { times: 0, ends: this.world.now() + day }
    count.times += times
    this.counts.set(name, count)
    return count.times
  }

  timesOf(name: string) {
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
