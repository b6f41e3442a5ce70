import type { Server } from '../server.ts'
import { type Row, rowWithId } from '../sync/rows.ts'
import { addUnasked, changeUnasked } from '../sync/save-row.ts'
import type { Version } from '../sync/versions.ts'
import { changesOf, readingOf, type SumReading } from './entry-fields.ts'
import type { Sum } from './reading/findings.ts'
import { attributesOf } from './record-text.ts'

/** A row of the account book that was made of a record. */
interface Entry {
  id: number
  reading: SumReading
  /** The record doesn't say it any more, or was deleted; what somebody deleted by hand isn't gone. */
  isGone: boolean
}

/** Brings the record's entries in step with the sums that it holds now. */
export function followSums(server: Server, record: Row, sums: Sum[]) {
  const left = entriesOf(server, record.id)
  const known = match(sums, left)
  for (const [position, sum] of sums.entries()) {
    const reading = readingOf(sum, record.version)
    const entry = known.get(sum)
    const id = entry ? change(server, entry, reading) : make(server, record, reading)
    keep(server, record.id, { id, reading, isGone: false }, position)
  }
  for (const entry of left) takeAway(server, record, entry)
}

/** As the record names them. */
export function entryIdsOf(server: Server, recordId = 0) {
  const entries = entriesOf(server, recordId).filter(({ isGone }) => !isGone)
  const idsOf = (form: Sum['form']) => entries.filter(({ reading }) => reading.sum.form === form).map(({ id }) => id)
  return { accounting_expense: idsOf('accounting_expense'), accounting_income: idsOf('accounting_income') }
}

/** Nobody but its record brings such an entry back. */
export const isGone = ({ database: { sql } }: Server, rowId: number) =>
  !!sql.get`SELECT 1 FROM entries JOIN rows ON rows.id = record_id
    WHERE row_id = ${rowId} AND (is_gone OR content ->> 'is_delete')`

/** A phone that deletes a record hides its entries at once; whether they go is decided with the record. */
export const isHidden = (sent: Version) => !!sent.is_delete && attributesOf(sent).deletedWithRecord === true

const entriesOf = ({ database: { sql } }: Server, recordId: number): Entry[] =>
  sql.all`SELECT * FROM entries WHERE record_id = ${recordId} ORDER BY position`.map((it) => ({
    id: Number(it.row_id),
    reading: JSON.parse(String(it.reading)),
    isGone: !!it.is_gone,
  }))

/** Whether an entry may be the one of a sum, the surest sign first. */
const signs: ((entry: Entry, sum: Sum) => unknown)[] = [
  ({ reading }, { clause }) => reading.sum.clause === clause,
  ({ reading }, { subCategory }) => subCategory && reading.sum.subCategory === subCategory,
  ({ isGone }) => !isGone,
]

/** Takes each entry that belongs to a sum out of the list. */
function match(sums: Sum[], entries: Entry[]) {
  const matches = new Map<Sum, Entry>()
  for (const isOf of signs) {
    for (const sum of sums) {
      const index = matches.has(sum) ? -1 : entries.findIndex((entry) => isOf(entry, sum))
      if (index >= 0) matches.set(sum, entries.splice(index, 1)[0]!)
    }
  }
  return matches
}

function make(server: Server, { calendarId, version }: Row, reading: SumReading) {
  const { user_id, calendar_uuid } = version
  const entry = { user_id, calendar_uuid, ...changesOf({}, reading) }
  return addUnasked(server, 'DbMenstruation', entry, calendarId).id
}

function change(server: Server, { id, reading: before, isGone }: Entry, reading: SumReading) {
  const row = rowWithId(server, id)!
  changeUnasked(server, row, { ...changesOf(row.version, reading, before), ...(isGone && { is_delete: false }) })
  return id
}

/** What was deleted by hand is remembered for as long as its record may say it again. */
function takeAway(server: Server, record: Row, { id, isGone }: Entry) {
  const { sql } = server.database
  const row = rowWithId(server, id)!
  const isDeletedByHand = !isGone && row.version.is_delete
  if (!isDeletedByHand) {
    sql.run`UPDATE entries SET is_gone = 1 WHERE row_id = ${id}`
    changeUnasked(server, row, { is_delete: true })
  } else if (!record.version.is_delete) sql.run`DELETE FROM entries WHERE row_id = ${id}`
}

const keep = ({ database: { sql } }: Server, recordId: number, { id, reading }: Entry, position: number) =>
  sql.run`INSERT OR REPLACE INTO entries (row_id, record_id, position, reading, is_gone)
    VALUES (${id}, ${recordId}, ${position}, ${JSON.stringify(reading)}, 0)`
