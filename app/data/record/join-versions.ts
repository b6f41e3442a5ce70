import { add, now } from '#app/base/time.ts'
import { isEqualValue, merge } from '#app/store/merge.ts'
import { createRow, valuesOf } from '#app/store/row-values.ts'
import type { Column } from '#app/store/schema.ts'
import { readAgreed, writeAgreed } from './agreed.ts'
import { travelMarks, type SyncDbInterface } from './sync-db-interface.ts'

/** Nothing that somebody wrote in this row waits for the server. */
export const isInStep = ({ isSync, isError }: Pick<SyncDbInterface, 'isSync' | 'isError'>) => isSync && !isError

export const isLater = (one: SyncDbInterface, other: SyncDbInterface) => (one.updatedAt ?? '') > (other.updatedAt ?? '')

/** The last version that this phone and the server both had, then those that were sent since. */
function versionsOf(row: SyncDbInterface) {
  const schema = row.getSchema()
  return readAgreed(schema, row.agreed).map((values) => createRow(schema, values) as SyncDbInterface)
}

/** A row that nobody has edited since is that version itself. */
export const lastAgreed = <T extends SyncDbInterface>(row: T) => (versionsOf(row)[0] as T | undefined) ?? row

/** Whether a version from the server is later than the last one that the row has met. */
export const isNews = (mine: SyncDbInterface, theirs: SyncDbInterface) => isLater(theirs, lastAgreed(mine))

/** Whether the server has taken the row's changes and undone them: they are not this phone's to make. */
export const isUndone = (mine: SyncDbInterface, theirs: SyncDbInterface) =>
  hasSameContent(lastAgreed(mine), theirs) && (theirs.updatedAt ?? '') < add(mine.updatedAt ?? now(), { milliseconds: 1 })

/**
 * From now on the row's changes count from this version of the server. What was sent may still reach it, unless it is
 * earlier: two phones that join others' changes by themselves may give their versions the same time.
 */
export function agreeOn(mine: SyncDbInterface, theirs: SyncDbInterface) {
  const schema = mine.getSchema()
  const mayArrive = (version: SyncDbInterface) => !isLater(theirs, version) && !hasSameContent(version, theirs)
  const versions = [theirs, ...versionsOf(mine).filter(mayArrive)]
  mine.agreed = writeAgreed(schema, versions.map((version) => valuesOf(schema, version)))
}

/**
 * Joins an unsent row with a later version from the server. Each change of either side stands, of two changes of the
 * same thing the later. A deletion isn't joined with words: the later version stands whole. Answers with the
 * version from the server where that says everything.
 */
export function joinVersions(mine: SyncDbInterface, theirs: SyncDbInterface): SyncDbInterface {
  const before = lastAgreed(mine)
  const isDeletion = mine.asEdit().isDelete !== theirs.asEdit().isDelete
  const later = isLater(theirs, mine) ? theirs : mine
  const joined = isDeletion ? later : joinRows(mine, theirs)
  if (!isDeletion) joined.onJoined({ before, mine, theirs })
  if (hasSameContent(joined, theirs)) return theirs
  // Hardly later: whatever somebody makes of one of these versions meanwhile shall beat what was joined by itself.
  const isChanged = !hasSameContent(joined, mine)
  if (isChanged || !isLater(mine, theirs)) mine.updatedAt = add(later.updatedAt ?? now(), { microseconds: 1 })
  // The same in another order would be another text under the same time.
  if (isChanged) takeContent(mine, joined)
  agreeOn(mine, theirs)
  return mine
}

function joinRows(mine: SyncDbInterface, theirs: SyncDbInterface) {
  const schema = mine.getSchema()
  const [base = mine, ...sent] = versionsOf(mine)
  const read = (version: SyncDbInterface) => valuesOf(schema, version.asEdit())
  const seen = [base, ...sent.filter((version) => !isLater(version, theirs))].map(read)
  const [own, others] = [read(mine), read(theirs)]
  const later = isLater(theirs, mine) ? 'theirs' : 'ours'
  const values = own.map((ours, index) => {
    const known = seen.map((values) => values[index]!)
    return index ? merge(schema.fields[index - 1]!.kind, { known, ours, theirs: others[index]!, later }) : ours
  })
  return createRow(schema, values) as SyncDbInterface
}

/** How a row travels is nothing that somebody wrote. */
const isContent = ({ name }: Column) => !travelMarks.includes(name) && !['uuid', 'remoteId', 'calendarId', 'agreed'].includes(name)

export function hasSameContent(one: SyncDbInterface, other: SyncDbInterface) {
  const schema = one.getSchema()
  const [values, others] = [one, other].map((row) => valuesOf(schema, row))
  const isEqual = ({ kind }: Column, index: number) => isEqualValue(kind, values![index + 1]!, others![index + 1]!)
  return schema.fields.every((column, index) => !isContent(column) || isEqual(column, index))
}

function takeContent(row: SyncDbInterface, from: SyncDbInterface) {
  const names = row.getSchema().fields.filter(isContent).map(({ name }) => name)
  Object.assign(row, Object.fromEntries(names.map((name) => [name, from[name as keyof SyncDbInterface]])))
}
