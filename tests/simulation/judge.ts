import { isDeepStrictEqual } from 'node:util'
import type { Version } from './code/contents.ts'
import type { Phone, Saved } from './phone.ts'

/** Finds what went wrong: rows that differ between phones, and words that are gone. */
export async function judge(phones: Phone[], saved: Saved[]): Promise<string[]> {
  const faults: string[] = []
  for (const [table, versions] of Map.groupBy(saved, ({ table }) => table)) {
    const views = await Promise.all(phones.map(async (phone) => ({ phone, rows: await phone.page!.show(table) })))
    for (const [key, history] of Map.groupBy(versions, keyOf)) {
      const seen = views.map(({ phone, rows }) => ({ phone, rows: rows.filter((row) => keyOf(row) === key) }))
      const fault = judgeRow(seen, history)
      if (fault) faults.push([`${table} ${key}: ${fault}`, ...history.map(tell), ...seen.map(tellSeen)].join('\n  '))
    }
  }
  return faults
}

/** Tags of one name, made by several people, become one row. */
const keyOf = ({ uuid, word }: Version) => (word?.startsWith('twin') ? word : uuid)

interface Seen {
  phone: Phone
  rows: Version[]
}

/** Private rows stay on their phone, comments belong to one user, everything else to the family. */
function isMeantFor(phone: Phone, { phone: author, word, table }: Saved) {
  if (word?.startsWith('secret')) return phone === author
  return table !== 'DbComments' || phone.userId === author.userId
}

function judgeRow(seen: Seen[], history: Saved[]) {
  const [meant, strangers] = [true, false].map((isMeant) =>
    seen.filter(({ phone }) => isMeantFor(phone, history[0]!) === isMeant),
  ) as [Seen[], Seen[]]
  if (strangers.some(({ rows }) => rows.length)) return 'a stranger sees it'
  if (meant.some(({ rows }) => rows.length > 1)) return 'a row is doubled'
  const [first, ...others] = meant.map(({ rows }) => rows[0])
  if (!first || !others.every((row) => isDeepStrictEqual(row?.shared, first.shared))) return 'the phones disagree'
  return mayStand(first, history) ? undefined : 'the last version is lost'
}

/**
 * Of versions that nobody replaced knowingly the latest must stand, since a phone dates an edit after the version it
 * was made from; some times are equal. Deleting a row and bringing it back may or may not count as an edit.
 */
function mayStand(version: Version, history: Saved[]) {
  const isReplaced = (saved: Saved, index: number) => history.some((next, at) => isMadeFrom(next, saved, at > index))
  const isReturn = (saved: Saved) => history.findIndex((earlier) => isSame(earlier, saved)) < history.indexOf(saved)
  const left = history.filter((saved, index) => !isReplaced(saved, index))
  const edits = left.filter((saved) => !isReturn(saved))
  const last = [left, edits].flatMap((versions) => latestOf(versions.length ? versions : history))
  return last.some((saved) => isSame(saved, version))
}

function latestOf(versions: Saved[]) {
  const latest = versions.map(({ updatedAt }) => updatedAt).sort().at(-1)
  return versions.filter(({ updatedAt }) => updatedAt === latest)
}

const isMadeFrom = ({ madeFrom, phone }: Saved, version: Saved, isLater: boolean) =>
  madeFrom !== undefined &&
  isSame(madeFrom, version) &&
  (madeFrom.updatedAt === version.updatedAt || (isLater && phone === version.phone))

const isSame = (one: Version, other: Version) => one.word === other.word && one.isDelete === other.isDelete

const tell = ({ phone: { name }, updatedAt, word, isDelete }: Saved) => `${name} saved ${updatedAt} ${word}${isDelete ? ' (deleted)' : ''}`

const tellSeen = ({ phone: { name }, rows }: Seen) => `${name} shows ${JSON.stringify(rows.map(({ shared }) => shared))}`
