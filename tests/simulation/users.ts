import { syncTables, tableOwners } from '#protocol/synced-tables.ts'
import { fields } from './code/contents.ts'
import type { Family, Member } from './family.ts'
import type { Network } from './network.ts'
import type { Outage } from './outage.ts'
import type { Phone } from './phone.ts'
import type { Ticks } from './ticks.ts'
import type { World } from './world.ts'

const second = 1000
const hour = 3600 * second
/** Chance makes no calendars or memberships, and nobody writes words into the marks of a period. */
const tables = syncTables.filter(
  (table) => !['DbAppsCalendar', 'DbCalendarUserIndex', 'DbMenstruationCalendar'].includes(table),
)

/** What may be kept private. */
const privateTables = ['DbMenstruation', 'DbCalendarEvent']

/** The first word of what is written in private. */
const kinds = { local: 'secret', smart: 'whisper', cloud: 'word' }

interface Row {
  table: string
  uuid: number
  /** People write different things into it; nobody deletes it. */
  isForm?: boolean
  /** A private row lives on the phone that made it. */
  home?: Phone
  mode?: keyof typeof kinds
  /** Nobody else sees it, on whatever phone. */
  userId?: number
}

/** Where rows lie; `id` is 0 while the server doesn't know it. */
interface Place {
  id: number
  uuid: number
  /** Nobody else is in it. */
  userId?: number
}

interface Surroundings {
  network: Network
  phones: Phone[]
  family: Family
  outage: Outage
}

/** Everything that happens to a family in an hour or two; what comes next is chance. */
export class Users {
  readonly ticks: Ticks = { made: new Map(), takenBack: new Set() }
  private world: World
  private network: Network
  private phones: Phone[]
  private family: Family
  private outage: Outage
  private places: Place[]
  private rows: Row[]
  private words = 0
  private uuids = 0
  private photos = 0

  constructor(world: World, { network, phones, family, outage }: Surroundings) {
    this.world = world
    this.network = network
    this.phones = phones
    this.family = family
    this.outage = outage
    this.places = [family.calendar]
    this.rows = [{ table: 'DbAppsCalendar', uuid: family.calendar.uuid, isForm: true }]
  }

  async live(steps: number) {
    const { world, network } = this
    network.keepCopy()
    for (let step = 0; step < steps; step++) {
      await world.pass(world.below(world.chance(0.7) ? second : 40 * second))
      this.act(world.pick(this.phones))
    }
  }

  /**
   * One after the other comes online and leaves the phone alone for a while. Whoever has borrowed a phone takes it once more:
   * what he wrote there waits for him. Whoever was removed is invited again.
   */
  async rest() {
    const { world, network, phones, outage } = this
    network.weather = { lost: 0, twice: 0, late: 0 }
    outage.lasts = false
    for (const phone of phones) {
      phone.kill(Infinity)
      await phone.open()
      phone.setOnline(true)
      await world.pass(20 * second)
    }
    await world.pass(hour / 12)
    for (const phone of phones)
      for (const account of [...phone.users.keys(), phone.owner.account]) await this.lend(phone, account)
    for (const { user } of phones) await this.invite(user)
    await world.pass(hour / 4)
  }

  private async lend(phone: Phone, account: string) {
    if (phone.user.account !== account) await phone.logIn(account)
    await this.invite(phone.user)
    await this.world.pass(hour / 12)
  }

  private async invite(user: Member) {
    if (!this.family.has(user)) await this.family.invite(user)
  }

  private act(phone: Phone) {
    const { world, network, family, outage } = this
    const fate = world.random()
    if (!family.has(phone.user) && fate < 0.1) return outage.lasts || family.invite(phone.user)
    if (!phone.page) return fate < 0.3 && phone.open()
    if (fate < 0.08) return this.create(phone)
    if (fate < 0.15) return this.publish(phone)
    if (fate < 0.2) return this.keepPrivate(phone)
    if (fate < 0.22) return this.createTwin(phone)
    if (fate < 0.25) return this.addNote(phone)
    if (fate < 0.35) return this.changePhotos(phone)
    if (fate < 0.37) return this.createCalendar(phone)
    if (fate < 0.39) return this.removeMember(phone)
    if (fate < 0.41) return phone.isOnline && phone.logIn(world.pick(this.phones).owner.account)
    if (fate < 0.46) return this.tick(phone)
    if (fate < 0.8) return this.edit(phone)
    if (fate < 0.9) return phone.setOnline(!phone.isOnline)
    if (fate < 0.93) phone.kill(world.below(200))
    else if (fate < 0.96) phone.clockError = world.below(12 * hour) - 6 * hour
    else if (fate < 0.963) network.restartServer()
    else if (fate < 0.966) network.keepCopy()
    else if (fate < 0.97) void this.setBackServer()
    else if (fate < 0.98) outage.lasts = !outage.lasts
    else network.weather = { lost: world.random() / 3, twice: world.random() / 3, late: world.random() / 3 }
  }

  /** Sessions may be lost with it: everybody logs in again. What lies in a calendar that one has left can't be brought back. */
  private async setBackServer() {
    if (!this.phones.every(({ user }) => this.family.has(user))) return
    this.network.setBackServer()
    for (const phone of this.phones) await phone.logIn(phone.user.account)
  }

  private create(phone: Phone) {
    const { world } = this
    const { userId } = phone.user
    const table = world.pick(tables)
    const isPrivate = this.isSecretive(phone) && privateTables.includes(table) && world.chance(0.5)
    const place: Place = isPrivate ? phone.owner.home : this.placeFor(phone)
    const row: Row = { table, uuid: ++this.uuids, isForm: world.chance(0.5), userId: place.userId }
    if (isPrivate) Object.assign(row, { home: phone, mode: phone.mode, userId })
    if (tableOwners[table] === 'user') row.userId = userId
    this.rows.push(row)
    const json = { uuid: row.uuid, calendar_id: place.id, calendar_uuid: place.uuid, user_id: userId }
    const word = this.word(row)
    const others = { name: `n${row.uuid}`, form_name: 'growth', sort: 0, ...(isPrivate && { event_type: ['notes'] }) }
    void phone.use((page) => page.create(table, { ...json, ...others }, word))
  }

  private isSecretive = (phone: Phone) => phone.mode !== 'cloud' && this.isAtHome(phone)

  private isAtHome = ({ user, owner }: Phone) => user.userId === owner.userId

  private placeFor({ user }: Phone) {
    const own = this.places.filter(({ userId }) => userId === user.userId)
    return own.length && this.world.chance(0.3) ? this.world.pick(own) : this.places[0]!
  }

  private async createCalendar(phone: Phone) {
    const { userId } = phone.user
    const uuid = await phone.use((page) => page.createCalendar(this.word()))
    if (!uuid) return
    this.places.push({ id: 0, uuid, userId })
    this.rows.push({ table: 'DbAppsCalendar', uuid, userId, isForm: true })
  }

  /** Only the owner of the calendar can. */
  private removeMember(phone: Phone) {
    const [{ owner }] = this.phones as [Phone]
    const { userId } = this.world.pick(this.phones).owner
    if (phone.user.userId === owner.userId && userId !== owner.userId)
      void phone.use((page) => page.removeMember(this.family.calendar.uuid, userId))
  }

  /** Several people think of the same tag. */
  private createTwin(phone: Phone) {
    const { id, uuid } = this.family.calendar
    const name = `twin ${this.world.below(3)}`
    const json = { uuid: ++this.uuids, calendar_id: id, calendar_uuid: uuid, user_id: phone.user.userId, name }
    void phone.use((page) => page.create('DbTags', json, name))
  }

  private async publish(phone: Phone) {
    const isPrivate = this.isSecretive(phone) && this.world.chance(0.7)
    const place: Place = isPrivate ? phone.owner.home : this.placeFor(phone)
    const kept: Pick<Row, 'home' | 'mode' | 'userId'> = isPrivate ? { home: phone, mode: phone.mode, userId: phone.user.userId } : { userId: place.userId }
    const [word, hasFiles] = [this.word(kept), this.world.chance(0.3)]
    const uuid = await phone.use((page) => page.publish(place.uuid, word, { hasFiles }))
    if (uuid) this.rows.push({ table: 'DbMenstruation', uuid, isForm: this.world.chance(0.5), ...kept })
  }

  /** A row that the user sees. */
  private pickRow(phone: Phone) {
    const row = this.world.pick(this.rows)
    const isSeen = (row.home ?? phone) === phone && (row.userId ?? phone.user.userId) === phone.user.userId
    return isSeen ? row : undefined
  }

  private addNote(phone: Phone) {
    const { table, uuid, mode } = this.pickRow(phone) ?? this.rows[0]!
    if (table === 'DbMenstruation') void phone.use((page) => page.addNote(uuid, this.word({ mode })))
  }

  private changePhotos(phone: Phone) {
    const { table, uuid } = this.pickRow(phone) ?? this.rows[0]!
    const photo = this.world.chance(0.7) ? `photo ${++this.photos}` : undefined
    if (table === 'DbMenstruation') void phone.use((page) => page.changePhotos(uuid, photo))
  }

  /**
   * Whether it counts when the phone dies meanwhile, nobody knows. Nor does a phone know, before it is answered, whether the
   * server has had its tick: it may send it once more after somebody else has taken it back.
   */
  private async tick(phone: Phone) {
    const { world, family } = this
    const { made, takenBack } = this.ticks
    const isTicked = !made.size || world.chance(0.5)
    const item = isTicked ? `tick ${++this.words}` : world.pick([...made.keys()])
    const maker = made.get(item) ?? phone
    made.delete(item)
    const isDone = await phone.use((page) => page.tick(family.calendar.uuid, item, isTicked))
    if (isDone === isTicked) made.set(item, maker)
    if (!isDone || isTicked) return
    const isAnswered = maker === phone || (await maker.use((page) => page.isTickAnswered(family.calendar.uuid, item)))
    if (isAnswered) takenBack.add(item)
  }

  /** Whoever has had enough of secrets keeps those that he has. */
  private async keepPrivate(phone: Phone) {
    const { uuid } = phone.owner.home
    if (uuid === this.family.calendar.uuid || !this.isAtHome(phone)) return
    const mode = phone.mode === 'cloud' || this.world.chance(0.8) ? this.secrecyOf(phone) : 'cloud'
    phone.mode = 'cloud'
    if (await phone.use((page) => page.keep(uuid, mode))) phone.mode = mode
  }

  /** Each phone has one of its own, so that nobody's secrets become whispers. */
  private secrecyOf = (phone: Phone) => (this.phones.indexOf(phone) % 2 ? 'smart' : 'local')

  private edit(phone: Phone) {
    const { world } = this
    const row = this.pickRow(phone)
    if (!row) return
    if (row.isForm && world.chance(0.2)) return this.writeLine(phone, row)
    const isDeleting = !row.isForm && world.chance(0.1)
    const change = isDeleting ? { isDelete: world.chance(0.7) } : { word: this.word(row), field: row.isForm ? world.pick(fields) : fields[0] }
    const edit = { ...change, typing: world.below(3 * second) }
    void phone.use((page) => page.edit(row.table, row.uuid, edit))
  }

  private writeLine(phone: Phone, row: Row) {
    const { world } = this
    const word = this.word(row)
    // Two lines have no sign in common that tells them apart.
    const [line, how] = [`${String.fromCodePoint(0x4e00 + this.words)} ${word}`, { isFirst: world.chance(0.3), typing: world.below(3 * second) }]
    void phone.use((page) => page.writeLine(row.table, row.uuid, line, how))
  }

  /** Where the server reads it, it finds a sum. */
  private word({ mode = 'cloud' }: Pick<Row, 'mode'> = {}) {
    return `${kinds[mode]} ${++this.words}元`
  }
}
