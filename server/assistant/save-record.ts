import type { Server } from '../server.ts'
import { type Row, rowWithId } from '../sync/rows.ts'
import { addUnasked, changeUnasked, saveRow } from '../sync/save-row.ts'
import { revise, type Version } from '../sync/versions.ts'
import { entryIdsOf, followSums, isCorrected, readsOtherwise, takeBack } from './entries.ts'
import { foundFields, foundIn, withAttributes, withTold } from './found-fields.ts'
import type { SharedQuantity } from './reading/findings.ts'
import type { Told } from './reading/told.ts'
import { findIn, isRead, type RecordFindings } from './record-findings.ts'

/** Stores a record with what was found in it: entries of the account book, and tags for its numbers. */
export function saveRecord(server: Server, record: Row, findings?: RecordFindings, before?: Row): Row {
  const saved = saveRow(server, record)
  // Where reading failed, what was read before stays.
  if (findings || !isRead(record.version)) followSums(server, saved, findings)
  if (!findings) return saved
  makeTags(server, saved, numbersIn(findings.sharedQuantity).difference(numbersIn(foundIn(before?.version))))
  const version = revise(saved.version, withAttributes(saved.version, entryIdsOf(server, saved.id)))
  return version === saved.version ? saved : saveRow(server, { ...saved, version })
}

/**
 * Stores what was told of a record that says what it said before. Where somebody has corrected a sum, or deleted it, nothing counts
 * that reads one otherwise: 100-20 may be what he has corrected to 80.
 */
export function saveTold(server: Server, record: Row, told: Told) {
  const changed = withTold(record.version, told)
  const sums = isCorrected(server, record.id) ? findIn(server, record.calendarId, changed)?.sums : []
  const isRefused = sums && readsOtherwise(server, record.id, sums)
  saveAnew(server, record, isRefused ? record.version : changed)
}

/** What somebody did to an entry while a reading took it away counts, if the record still says such a sum. Gives what stands. */
export function followHand(server: Server, entry: Row): Row {
  const record = rowWithId(server, takeBack(server, entry.id) ?? 0)
  if (!record) return entry
  server.feed.noteUnasked(record.id)
  saveAnew(server, record, record.version)
  return rowWithId(server, entry.id)!
}

/** Stores a record with what the server itself has changed in it, and what is found in that. */
export function saveAnew(server: Server, record: Row, changed: Version) {
  const findings = findIn(server, record.calendarId, changed)
  const found = findings && foundFields(changed, findings, entryIdsOf(server, record.id))
  const version = revise(record.version, { ...changed, ...found })
  return saveRecord(server, { ...record, version }, findings, record)
}

const numbersIn = (quantities: SharedQuantity[]) =>
  new Set(
    quantities
      .flatMap(({ shared_value_map }) => Object.values(shared_value_map ?? {}))
      .flatMap((value) => (value?.val_type === 'num' ? value.name : [])),
  )

/** A number is looked at by its tag. One that somebody deleted comes back when he writes such a number again. */
function makeTags(server: Server, { calendarId, version }: Row, names: Set<string>) {
  const { sql } = server.database
  const { user_id, calendar_uuid } = version
  for (const name of names) {
    const known = sql.get`SELECT id FROM rows WHERE kind = 'DbTags' AND calendar_id = ${calendarId}
      AND content ->> 'name' = ${name} AND NOT content ->> 'is_delete'`
    const tag = { user_id, calendar_uuid, name, attribute: '{}', tag_type: ['voiceRecord'], tag_support: ['num'] }
    if (known) takeNumbers(server, rowWithId(server, Number(known.id))!)
    else addUnasked(server, 'DbTags', tag, calendarId)
  }
}

/** Somebody may have made the tag for words. */
function takeNumbers(server: Server, tag: Row) {
  const support = [tag.version.tag_support ?? []].flat()
  if (!support.includes('num')) changeUnasked(server, tag, { tag_support: [...support, 'num'] })
}
