import type { Calendar } from './family.ts'
import type { Network } from './network.ts'
import type { Phone } from './phone.ts'
import type { World } from './world.ts'

const second = 1000
const hour = 3600 * second
const tables = ['DbMenstruation', 'DbTags', 'DbCalendarEvent']

interface Row {
  table: string
  uuid: number
  /** A private row lives on the phone that made it. */
  home?: Phone
}

/** Everything that happens to a family in an hour or two; what comes next is chance. */
export class Users {
  private world: World
  private network: Network
  private phones: Phone[]
  private calendar: Calendar
  private rows: Row[]
  private words = 0

  constructor(world: World, network: Network, phones: Phone[], calendar: Calendar) {
    this.world = world
    this.network = network
    this.phones = phones
    this.calendar = calendar
    this.rows = [{ table: 'DbAppsCalendar', uuid: calendar.uuid }]
  }

  async live(steps: number) {
    const { world } = this
    this.phones[0]!.hasJoined = true
    for (let step = 0; step < steps; step++) {
      await world.pass(world.below(world.chance(0.7) ? second : 40 * second))
      await this.act(world.pick(this.phones))
    }
  }

  /** Everybody comes online and leaves the phone alone for a while. */
  async rest() {
    this.network.weather = { lost: 0, twice: 0, late: 0 }
    for (const phone of this.phones) {
      phone.kill(Infinity)
      if (!phone.page) await phone.open()
      phone.setOnline(true)
      if (!phone.hasJoined) await phone.join()
    }
    await this.world.pass(hour / 4)
  }

  private async act(phone: Phone) {
    const { world, network } = this
    const fate = world.random()
    if (!phone.hasJoined) return fate < 0.04 && phone.join()
    if (!phone.page) return fate < 0.3 && phone.open()
    if (fate < 0.1) return this.create(phone)
    if (fate < 0.8) return this.edit(phone)
    if (fate < 0.9) return phone.setOnline(!phone.isOnline)
    if (fate < 0.93) phone.kill(world.below(200))
    else if (fate < 0.96) phone.clockError = world.below(12 * hour) - 6 * hour
    else if (fate < 0.97) network.restartServer()
    else network.weather = { lost: world.random() / 3, twice: world.random() / 3, late: world.random() / 3 }
  }

  private create(phone: Phone) {
    const { world, calendar } = this
    const row: Row = { table: world.pick(tables), uuid: this.rows.length }
    const isPrivate = row.table === 'DbMenstruation' && world.chance(0.2)
    if (isPrivate) row.home = phone
    this.rows.push(row)
    const home = { calendar_id: calendar.id, calendar_uuid: calendar.uuid, user_id: phone.userId }
    const json = { uuid: row.uuid, ...home, name: `n${row.uuid}`, form_name: 'growth', storage_mode: isPrivate ? 'local' : 'cloud' }
    void phone.page!.create(row.table, json, this.word(row))
  }

  private edit(phone: Phone) {
    const { world } = this
    const row = world.pick(this.rows)
    if (row.home && row.home !== phone) return
    const isDeleting = row.table !== 'DbAppsCalendar' && world.chance(0.1)
    const change = isDeleting ? { isDelete: world.chance(0.7) } : { word: this.word(row) }
    void phone.page!.edit(row.table, row.uuid, { ...change, typing: world.below(3 * second) })
  }

  private word({ home }: Row) {
    return `${home ? 'secret' : 'word'} ${++this.words}`
  }
}
