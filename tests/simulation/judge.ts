import { isDeepStrictEqual } from 'node:util'
import { toMap } from '#app/base/json.ts'
import { tableOwners } from '#protocol/synced-tables.ts'
import { fields, type Field, type Version } from './code/contents.ts'
import type { Phone, Saved } from './phone.ts'

interface Case {
  phones: Phone[]
  saved: Saved[]
  /** The uuid of the calendar that all share. */
  shared: number
  /** The server has lost what it knew of the latest versions: of two edits of a row one may be gone, or count as its author's. */
  isSetBack: boolean
}

/** Finds what went wrong: rows that differ between phones, that have another author, and words that are gone. */
export async function judge({ phones, saved, shared, isSetBack }: Case): Promise<string[]> {
  const readers = new Readers(saved, shared)
  const faults: string[] = []
  for (const [table, versions] of Map.groupBy(saved, ({ table }) => table)) {
    const views = await Promise.all(phones.map(async (phone) => ({ phone, rows: await phone.page!.show(table) })))
    for (const [key, history] of Map.groupBy(versions, keyOf)) {
      const seen = views.map(({ phone, rows }) => ({ phone, rows: rows.filter((row) => keyOf(row) === key) }))
      const fault = judgeRow(seen, history, { readers, judgeWords: isSetBack ? judgeDeletion : judgeWords })
      if (fault) faults.push([`${table} ${key}: ${fault}`, ...history.map(tell), ...seen.map(tellSeen)].join('\n  '))
    }
  }
  return faults
}

/** Tags of one name, made by several people, become one row. */
const keyOf = ({ uuid, word }: Version) => (word?.startsWith('twin') ? word : uuid)

const isPrivate = ({ word = '' }: Version) => /^(secret|whisper) /.test(word)

/** Nobody else would see to it that a private record gets its answer. */
function isUnread({ word, isDelete, shared: { form_name, content, attribute } }: Version) {
  const isAsked = word?.startsWith('whisper') && form_name === 'voice_record' && !isDelete
  return isAsked && !String(content).includes('"text_is_need_ai_analysis":false') && !String(attribute).includes('"Context":"（')
}

interface Seen {
  phone: Phone
  rows: Version[]
}

/** Knows who may read what. */
class Readers {
  /** Calendars that one user made for himself. */
  private readonly owners: Map<number, unknown>

  constructor(saved: Saved[], shared: number) {
    const calendars = saved.filter(({ table, uuid }) => table === 'DbAppsCalendar' && uuid !== shared)
    this.owners = new Map(calendars.map(({ uuid, shared }) => [uuid, shared.user_id]))
  }

  /** Whoever borrowed a phone has left his rows there, as they were then. */
  has(phone: Phone, saved: Saved): 'now' | 'before' | undefined {
    if (isPrivate(saved)) return phone === saved.phone ? 'now' : undefined
    const owner = this.ownerOf(saved)
    if (owner === undefined || owner === phone.user.userId) return 'now'
    return [...phone.users.values()].includes(owner as number) ? 'before' : undefined
  }

  private ownerOf({ table, uuid, shared }: Saved) {
    if (tableOwners[table] === 'user') return shared.user_id
    return this.owners.get(table === 'DbAppsCalendar' ? uuid : Number(shared.calendar_uuid))
  }
}

interface Judges {
  readers: Readers
  judgeWords(row: Version, history: Saved[]): string | undefined
}

function judgeRow(seen: Seen[], history: Saved[], { readers, judgeWords }: Judges) {
  const [meant, strangers] = (['now', undefined] as const).map((reads) =>
    seen.filter(({ phone }) => readers.has(phone, history[0]!) === reads),
  ) as [Seen[], Seen[]]
  if (strangers.some(({ rows }) => rows.length)) return 'a stranger sees it'
  if (meant.some(({ rows }) => rows.length > 1)) return 'a row is doubled'
  const [first, ...others] = meant.map(({ rows }) => rows[0])
  if (!first || !others.every((row) => row && isDeepStrictEqual(contentOf(row), contentOf(first)))) return 'the phones disagree'
  return judgeWords(first, history)
}

/** The keys of a JSON text may stand in any order. */
const contentOf = ({ shared }: Version) => Object.values(shared).map((value) => toMap(value) ?? value)

const judgeDeletion = ({ isDelete }: Version, history: Saved[]) =>
  !isDelete && latestOf(history, isSecondDeletion(history)).every((saved) => saved.isDelete) ? 'a deleted row is back' : undefined

/** Of two that delete the same version the earlier may stand, however late it is by the other's clock. */
const isSecondDeletion = (history: Saved[]): IsReplaced => ({ isDelete, madeFrom, updatedAt }) =>
  isDelete && history.some((it) => it.isDelete && it.madeFrom?.updatedAt === madeFrom?.updatedAt && it.updatedAt < updatedAt)

function judgeWords(first: Version, history: Saved[]) {
  if (!first.word?.startsWith('twin') && first.shared.user_id !== history[0]!.shared.user_id) return 'it has another author'
  const lost = fields.find((field) => !mayHold(first.written[field], field, history))
  if (lost) return `what was written last is lost: ${lost}`
  if (!isForm(history) && !mayStand(first, history)) return 'the last version is lost'
  if (!hasItsLines(first, history)) return 'a line is lost, or doubled'
  if (isUnread(first)) return 'the assistant has not read it'
  return hasItsPhotos(first, history) ? undefined : 'a photo is lost, or back'
}

/** Exactly those that somebody put in and nobody took out. With a deleted record its photos may go. */
function hasItsPhotos({ photos }: Version, history: Saved[]) {
  const added = new Set(history.flatMap((version) => version.photos))
  const removed = history.flatMap((version) => version.madeFrom?.photos.filter((photo) => !version.photos.includes(photo)) ?? [])
  const isDeleted = history.some(({ isDelete }) => isDelete)
  return isDeleted || isDeepStrictEqual(new Set(photos), added.difference(new Set(removed)))
}

/** Nobody takes one out. */
function hasItsLines({ lines }: Version, history: Saved[]) {
  const isDeleted = history.some(({ isDelete }) => isDelete)
  const written = new Set(history.flatMap((version) => version.lines))
  return isDeleted || (written.isSubsetOf(new Set(lines)) && new Set(lines).size === lines.length)
}

const isForm = (history: Saved[]) =>
  history.some(({ written, lines }) => lines.length > 0 || fields.some((field) => field !== 'word' && written[field] !== undefined))

/**
 * What nobody replaced knowingly stands, or one of several that were written apart. A deletion takes all along.
 */
function mayHold(text: string | undefined, field: Field, history: Saved[]) {
  const changes = history.filter(({ written, madeFrom }) => written[field] !== madeFrom?.written[field])
  if (history.some(({ isDelete }) => isDelete)) return true
  const isReplaced = (text?: string) => changes.some(({ madeFrom }) => madeFrom?.written[field] === text)
  return changes.length === 0 || changes.some(({ written }) => written[field] === text && !isReplaced(text))
}

type IsReplaced = (version: Saved, index: number) => boolean

/**
 * Of versions that nobody replaced knowingly the latest must stand, since a phone dates an edit after the version it
 * was made from; some times are equal. Whoever writes what is there already, such as a second deletion, may count or not. In a
 * deleted row nobody reads what several wrote there.
 */
function mayStand(version: Version, history: Saved[]) {
  const isReplaced: IsReplaced = (saved, index) => history.some((next, at) => isMadeFrom(next, saved, at > index))
  const isOutdated: IsReplaced = (saved) => history.some(({ madeFrom }) => madeFrom && isSame(madeFrom, saved))
  const last = [isReplaced, isOutdated].flatMap((isGone) => latestOf(history, isGone))
  const isBack = !version.isDelete && last.some(({ isDelete, madeFrom }) => !isDelete && madeFrom?.isDelete)
  if (isBack && latestOf(history, writesNoWord).some(({ word }) => word === version.word)) return true
  return last.some((saved) => isSame(saved, version) || (saved.isDelete && version.isDelete))
}

/** Whoever brings a row back leaves its word as it is: of two that were written apart before, the later may stand. */
const writesNoWord: IsReplaced = ({ word, madeFrom }) => word === madeFrom?.word

function latestOf(history: Saved[], isGone: IsReplaced) {
  const left = history.filter((version, index) => !isGone(version, index))
  const versions = left.length ? left : history
  const latest = versions.map(timeOf).sort().at(-1)
  return versions.filter((version) => timeOf(version) === latest)
}

/** To the millisecond: the rest comes from what was joined, or changed, without anybody's doing. */
const timeOf = ({ updatedAt }: Saved) => updatedAt.slice(0, 23)

const isMadeFrom = ({ madeFrom, phone }: Saved, version: Saved, isLater: boolean) =>
  madeFrom !== undefined &&
  isSame(madeFrom, version) &&
  (madeFrom.updatedAt === version.updatedAt || (isLater && phone === version.phone))

const isSame = (one: Version, other: Version) => one.word === other.word && one.isDelete === other.isDelete

const tell = ({ phone: { name }, updatedAt, written, photos, lines, isDelete, madeFrom }: Saved) =>
  `${name} saved ${updatedAt} ${JSON.stringify(written)} ${photos} ${lines}${isDelete ? ' (deleted)' : ''} from ${madeFrom?.updatedAt} ${JSON.stringify(madeFrom?.written)}`

const tellSeen = ({ phone: { name }, rows }: Seen) => `${name} shows ${JSON.stringify(rows.map(({ shared }) => shared))}`
