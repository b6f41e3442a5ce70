import { hash } from 'node:crypto'
import { sumsOfRecord } from '../limits.ts'
import type { Server } from '../server.ts'
import { type Row, rowAt, rowWithId } from '../sync/rows.ts'
import { addUnasked, changeUnasked } from '../sync/save-row.ts'
import type { Version } from '../sync/versions.ts'
import { changesOf, readingOf, type SumReading } from './entry-fields.ts'
import { withAttributes } from './found-fields.ts'
import type { Findings, Sum } from './reading/findings.ts'
import { attributesOf } from './record-text.ts'

/** A row of the account book that was made of a record. */
interface Entry {
  id: number
  reading: SumReading
  /** The record doesn't say it any more, or was deleted; what somebody deleted by hand isn't gone. */
  isGone: boolean
  isDeleted: boolean
  /** Somebody has changed it, or deleted it. */
  isByHand: boolean
}

/**
 * Brings the record's entries in step with the sums that are read in its words now. Corrections by hand outlive another
 * reading of the same words, and what was made of words beyond those that are read stays.
 */
export function followSums(server: Server, record: Row, { sums, words, isWhole }: SumFindings = nothing) {
  const left = entriesOf(server, record.id).toSorted((one, other) => rankOf(one) - rankOf(other))
  const standing = new Set(left.filter(({ reading }) => standsIn(words, reading.sum.clause)))
  const corrected = new Set([...standing].filter(({ isByHand }) => isByHand))
  const others = sums.reduce((text, { clause }) => text.replace(clause, '\n'), words)
  const stay = isWhole && sums.length < sumsOfRecord ? corrected : standing
  const known = new Map<Sum, Entry>()
  match(known, sums, left, standing, signs.slice(0, 2))
  const unread = left.filter((entry) => stay.has(entry) && standsIn(others, entry.reading.sum.clause))
  for (const entry of unread) known.set(entry.reading.sum, left.splice(left.indexOf(entry), 1)[0]!)
  match(known, sums, left, standing, signs.slice(2))
  const uuids = uuidsFor(record)
  for (const [position, sum] of [...sums, ...unread.map(({ reading }) => reading.sum)].entries()) {
    const entry = known.get(sum)
    const stands = entry && corrected.has(entry)
    const reading = readingOf(stands ? { ...entry.reading.sum, day: sum.day } : sum, record.version)
    const id = entry ? change(server, entry, reading) : make(server, record, reading, uuids)
    keep(server, record.id, id, reading, position)
  }
  for (const entry of left) takeAway(server, record, entry)
}

type SumFindings = Pick<Findings, 'sums' | 'words' | 'isWhole'>
const nothing: SumFindings = { sums: [], words: '', isWhole: true }

/** Of two sums that say the same, the one that somebody has corrected outlives the other, and that the one he has deleted. */
const rankOf = ({ isDeleted, isByHand }: Entry) => (isDeleted ? 2 : isByHand ? 0 : 1)

/** 花了38 doesn't stand in 花了380元, nor 8元买菜 in 38元买菜. */
function standsIn(words: string, clause: string) {
  for (let at = words.indexOf(clause); at >= 0; at = words.indexOf(clause, at + 1)) {
    const [before = ' ', after = ' '] = [words[at - 1], words[at + clause.length]]
    if (!/^[\d.一二两三四五六七八九十百千万]{2}/.test(before + clause) && !/[\d.元块毛角十百千万]/.test(after)) return true
  }
  return false
}

/** As the record names them. */
export function entryIdsOf(server: Server, recordId = 0) {
  const entries = entriesOf(server, recordId).filter(({ isGone }) => !isGone)
  const idsOf = (form: Sum['form']) => entries.filter(({ reading }) => reading.sum.form === form).map(({ id }) => id)
  return { accounting_expense: idsOf('accounting_expense'), accounting_income: idsOf('accounting_income') }
}

export const isCorrected = (server: Server, recordId: number) => entriesOf(server, recordId).some(({ isByHand, isGone }) => isByHand && !isGone)

/** Whether one of these sums is another one in the words in which one was read before. */
export function readsOtherwise(server: Server, recordId: number, sums: Sum[]) {
  const readings = entriesOf(server, recordId).map(({ reading }) => reading.sum)
  return sums.some(({ clause, amount }) => {
    const before = readings.filter((sum) => sum.clause.includes(clause) || clause.includes(sum.clause))
    return before.length && !before.some((sum) => sum.amount === amount)
  })
}

/** Gives the record of an entry that had gone, and lets it count again: somebody has corrected or deleted it meanwhile. */
export function takeBack({ database: { sql } }: Server, rowId: number) {
  const entry = sql.get`UPDATE entries SET is_gone = 0 WHERE row_id = ${rowId} AND (is_gone OR
    (SELECT content ->> 'is_delete' FROM rows WHERE id = record_id)) RETURNING record_id`
  return entry && Number(entry.record_id)
}

/**
 * A phone that deletes a record hides its entries at once; whether they go is decided with the record. Those that the server takes
 * away have the same mark: what somebody deletes by hand at that moment differs from them, so that his phone tells of it.
 */
export const isHidden = (sent: Version) => !!sent.is_delete && attributesOf(sent).deletedWithRecord === true

const entriesOf = ({ database: { sql } }: Server, recordId: number): Entry[] =>
  sql.all`SELECT entries.*, edit, content ->> 'is_delete' IS TRUE AS is_deleted FROM entries JOIN rows ON rows.id = row_id
    WHERE record_id = ${recordId} ORDER BY position`.map((it) => ({
    id: Number(it.row_id),
    reading: JSON.parse(String(it.reading)),
    isGone: !!it.is_gone,
    isDeleted: !!it.is_deleted,
    isByHand: !!it.edit,
  }))

/** Whether an entry may be the one of a sum, the surest sign first. One whose words still stand is of no others. */
const signs: ((entry: Entry, sum: Sum, isStanding: boolean) => unknown)[] = [
  ({ reading }, { clause, amount }) => reading.sum.clause === clause && reading.sum.amount === amount,
  ({ reading }, { clause }) => reading.sum.clause === clause,
  ({ reading }, { clause }) => reading.sum.clause.includes(clause) || clause.includes(reading.sum.clause),
  ({ reading }, { subCategory }, isStanding) => !isStanding && subCategory && reading.sum.subCategory === subCategory,
  ({ isGone, isDeleted }, _, isStanding) => !isStanding && !isGone && !isDeleted,
]

/** Takes each entry that belongs to a sum out of the list. */
function match(matches: Map<Sum, Entry>, sums: Sum[], entries: Entry[], standing: Set<Entry>, by: typeof signs) {
  for (const isOf of by) {
    for (const sum of sums) {
      const index = matches.has(sum) ? -1 : entries.findIndex((entry) => isOf(entry, sum, standing.has(entry)))
      if (index >= 0) matches.set(sum, entries.splice(index, 1)[0]!)
    }
  }
}

/** Phones may still have an entry that the server has lost with its record: by its uuid it is the same, and stands once. */
function make(server: Server, { calendarId, version }: Row, reading: SumReading, uuids: Iterator<number>) {
  const { user_id, calendar_uuid } = version
  const entry = { user_id, calendar_uuid, ...changesOf({}, reading) }
  for (;;) {
    const uuid = uuids.next().value
    const known = rowAt(server, 'DbMenstruation', { uuid }, { calendarId, ownerId: 0 })
    if (!known) return addUnasked(server, 'DbMenstruation', { uuid, ...entry }, calendarId).id
    if (!known.version.is_delete && !isEntry(server, known.id)) return known.id
  }
}

/** The same ones each time that the record is read, in the same order. */
function* uuidsFor({ uuid }: Row) {
  for (let number = 0; ; number++) yield 1 + Number.parseInt(hash('sha256', `${uuid} ${number}`).slice(0, 11), 16)
}

const isEntry = ({ database: { sql } }: Server, rowId: number) => !!sql.get`SELECT 1 FROM entries WHERE row_id = ${rowId}`

function change(server: Server, { id, reading: before, isGone }: Entry, reading: SumReading) {
  const row = rowWithId(server, id)!
  const shown = isGone ? { is_delete: false, ...withAttributes(row.version, { deletedWithRecord: {} }) } : {}
  changeUnasked(server, row, { ...shown, ...changesOf({ ...row.version, ...shown }, reading, before) })
  return id
}

/** What was deleted by hand is remembered for as long as its record may say it again. */
function takeAway(server: Server, record: Row, { id, isGone, isDeleted }: Entry) {
  const { sql } = server.database
  const isDeletedByHand = !isGone && isDeleted
  if (!isDeletedByHand) {
    sql.run`UPDATE entries SET is_gone = 1 WHERE row_id = ${id}`
    const row = rowWithId(server, id)!
    const attribute = JSON.stringify({ ...attributesOf(row.version), deletedWithRecord: true })
    changeUnasked(server, row, { is_delete: true, attribute })
  } else if (!record.version.is_delete) sql.run`DELETE FROM entries WHERE row_id = ${id}`
}

const keep = ({ database: { sql } }: Server, recordId: number, id: number, reading: SumReading, position: number) =>
  sql.run`INSERT OR REPLACE INTO entries (row_id, record_id, position, reading, is_gone)
    VALUES (${id}, ${recordId}, ${position}, ${JSON.stringify(reading)}, 0)`
