import type { Calendar } from './family.ts'
import type { Network } from './network.ts'
import type { Phone } from './phone.ts'
import type { World } from './world.ts'

const second = 1000
const hour = 3600 * second
const tables = ['DbMenstruation', 'DbTags', 'DbCalendarEvent']

/** Everything that happens to a family in an hour or two; what comes next is chance. */
export class Users {
  private world: World
  private network: Network
  private phones: Phone[]
  private calendar: Calendar
  private rows: { table: string; uuid: number }[] = []
  private words = 0

  constructor(world: World, network: Network, phones: Phone[], calendar: Calendar) {
    this.world = world
    this.network = network
    this.phones = phones
    this.calendar = calendar
  }

  async live(steps: number) {
    for (let step = 0; step < steps; step++) {
      await this.world.pass(this.world.below(this.world.chance(0.7) ? second : 40 * second))
      await this.act(this.world.pick(this.phones))
    }
  }

  /** Everybody comes online and leaves the phone alone for a while. */
  async rest() {
    this.network.weather = { lost: 0, twice: 0, late: 0 }
    for (const phone of this.phones) {
      phone.kill(Infinity)
      if (!phone.page) await phone.open()
      phone.setOnline(true)
    }
    await this.world.pass(hour / 4)
  }

  private async act(phone: Phone) {
    const { world, network } = this
    const { page } = phone
    const fate = world.random()
    if (!page) return world.chance(0.3) && phone.open()
    if (fate < 0.1) return this.create(phone)
    if (fate < 0.8) return this.edit(phone)
    if (fate < 0.9) return phone.setOnline(!phone.isOnline)
    if (fate < 0.93) phone.kill(world.below(200))
    else if (fate < 0.96) phone.clockError = world.below(12 * hour) - 6 * hour
    else network.weather = { lost: world.random() / 3, twice: world.random() / 3, late: world.random() / 3 }
  }

  private create({ page, userId }: Phone) {
    const row = { table: this.world.pick(tables), uuid: this.rows.length + 1 }
    this.rows.push(row)
    const { id, uuid } = this.calendar
    const json = { uuid: row.uuid, calendar_id: id, calendar_uuid: uuid, user_id: userId, name: `n${row.uuid}`, form_name: 'growth' }
    void page!.create(row.table, json, this.word())
  }

  private edit({ page }: Phone) {
    const { world } = this
    if (!this.rows.length) return
    const { table, uuid } = world.pick(this.rows)
    const change = world.chance(0.1) ? { isDelete: world.chance(0.7) } : { word: this.word() }
    void page!.edit(table, uuid, { ...change, typing: world.below(3 * second) })
  }

  private word() {
    return `word ${++this.words}`
  }
}
