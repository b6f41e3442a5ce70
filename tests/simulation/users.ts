import { syncTables, tableOwners } from '#protocol/synced-tables.ts'
import { fields } from './code/contents.ts'
import type { Calendar } from './family.ts'
import type { Network } from './network.ts'
import type { Phone } from './phone.ts'
import type { World } from './world.ts'

const second = 1000
const hour = 3600 * second
/** Chance makes no calendars or memberships. */
const tables = syncTables.filter((table) => !['DbAppsCalendar', 'DbCalendarUserIndex'].includes(table))

interface Row {
  table: string
  uuid: number
  /** People write different things into it; nobody deletes it. */
  isForm?: boolean
  /** A private row lives on the phone that made it. */
  home?: Phone
  /** A personal row is on all phones of its user. */
  userId?: number
}

/** Everything that happens to a family in an hour or two; what comes next is chance. */
export class Users {
  private world: World
  private network: Network
  private phones: Phone[]
  private calendar: Calendar
  private rows: Row[]
  private words = 0
  private uuids = 0
  private photos = 0

  constructor(world: World, network: Network, phones: Phone[], calendar: Calendar) {
    this.world = world
    this.network = network
    this.phones = phones
    this.calendar = calendar
    this.rows = [{ table: 'DbAppsCalendar', uuid: calendar.uuid, isForm: true }]
  }

  async live(steps: number) {
    const { world } = this
    this.phones[0]!.hasJoined = true
    for (let step = 0; step < steps; step++) {
      await world.pass(world.below(world.chance(0.7) ? second : 40 * second))
      this.act(world.pick(this.phones))
    }
  }

  /** Everybody comes online and leaves the phone alone for a while. */
  async rest() {
    this.network.weather = { lost: 0, twice: 0, late: 0 }
    for (const phone of this.phones) {
      phone.kill(Infinity)
      await phone.open()
      phone.setOnline(true)
      if (!phone.hasJoined) await phone.join()
    }
    await this.world.pass(hour / 4)
  }

  private act(phone: Phone) {
    const { world, network } = this
    const fate = world.random()
    if (!phone.hasJoined) return fate < 0.1 && phone.join()
    if (!phone.page) return fate < 0.3 && phone.open()
    if (fate < 0.08) return this.create(phone)
    if (fate < 0.15) return this.publish(phone)
    if (fate < 0.17) return this.keepPrivate(phone)
    if (fate < 0.2) return this.createTwin(phone)
    if (fate < 0.25) return this.addNote(phone)
    if (fate < 0.35) return this.changePhotos(phone)
    if (fate < 0.8) return this.edit(phone)
    if (fate < 0.9) return phone.setOnline(!phone.isOnline)
    if (fate < 0.93) phone.kill(world.below(200))
    else if (fate < 0.96) phone.clockError = world.below(12 * hour) - 6 * hour
    else if (fate < 0.97) network.restartServer()
    else network.weather = { lost: world.random() / 3, twice: world.random() / 3, late: world.random() / 3 }
  }

  private create(phone: Phone) {
    const { world, calendar } = this
    const table = world.pick(tables)
    const isPrivate = phone.isPrivate && table === 'DbMenstruation' && world.chance(0.5)
    const row: Row = { table, uuid: ++this.uuids, isForm: world.chance(0.5) }
    if (isPrivate) row.home = phone
    if (tableOwners[table] === 'user') row.userId = phone.userId
    this.rows.push(row)
    const { id, uuid } = isPrivate ? phone.home : calendar
    const json = { uuid: row.uuid, calendar_id: id, calendar_uuid: uuid, user_id: phone.userId }
    const word = this.word(row)
    void phone.use((page) => page.create(table, { ...json, name: `n${row.uuid}`, form_name: 'growth', sort: 0 }, word))
  }

  /** Several people think of the same tag. */
  private createTwin(phone: Phone) {
    const { id, uuid } = this.calendar
    const name = `twin ${this.world.below(3)}`
    const json = { uuid: ++this.uuids, calendar_id: id, calendar_uuid: uuid, user_id: phone.userId, name }
    void phone.use((page) => page.create('DbTags', json, name))
  }

  private async publish(phone: Phone) {
    const word = this.word()
    const uuid = await phone.use((page) => page.publish(this.calendar.uuid, word))
    if (uuid) this.rows.push({ table: 'DbMenstruation', uuid, isForm: this.world.chance(0.5) })
  }

  private addNote(phone: Phone) {
    const { table, uuid } = this.world.pick(this.rows)
    if (table === 'DbMenstruation') void phone.use((page) => page.addNote(uuid, this.word()))
  }

  private changePhotos(phone: Phone) {
    const { table, uuid } = this.world.pick(this.rows)
    const photo = this.world.chance(0.7) ? `photo ${++this.photos}` : undefined
    if (table === 'DbMenstruation') void phone.use((page) => page.changePhotos(uuid, photo))
  }

  private async keepPrivate(phone: Phone) {
    const isShared = phone.home.uuid === this.calendar.uuid
    if (!isShared) phone.isPrivate ||= Boolean(await phone.use((page) => page.keepPrivate(phone.home.uuid)))
  }

  private edit(phone: Phone) {
    const { world } = this
    const row = world.pick(this.rows)
    if ((row.home ?? phone) !== phone || (row.userId ?? phone.userId) !== phone.userId) return
    const isDeleting = !row.isForm && world.chance(0.1)
    const change = isDeleting ? { isDelete: world.chance(0.7) } : { word: this.word(row), field: row.isForm ? world.pick(fields) : fields[0] }
    const edit = { ...change, typing: world.below(3 * second) }
    void phone.use((page) => page.edit(row.table, row.uuid, edit))
  }

  private word(row?: Row) {
    return `${row?.home ? 'secret' : 'word'} ${++this.words}`
  }
}
