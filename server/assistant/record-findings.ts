/*
 * Turns a record into what is kept about it: its numbers, keywords, topics and filing. One that
 * fails to be read is logged and yields nothing, just like one that isn't read at all. Saving and
 * reading ahead both build their input with `wordsFor`, so the same record and calendar give the
 * same words. `prepareReading` comes first, since it can wait, while `findIn` runs without a
 * pause.
 */
import { noteForms } from '#protocol/names.ts'
import { calendarWithUuid } from '../calendars/members.ts'
import { traceOf } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import type { Version } from '../sync/versions.ts'
import { familyOf } from './family.ts'
import { toldOf } from './found-fields.ts'
import { type Filing, filingOf, themesNamed } from './filing.ts'
import type { Words } from './mind.ts'
import { fewLetters, findingsOf, readAhead } from './read-ahead.ts'
import type { Findings } from './reading/findings.ts'
import { attributesOf, sayIn, textOf } from './record-text.ts'
import { wishesOf } from './wishes.ts'
import { keywordsOf } from './words.ts'

export interface RecordFindings extends Findings {
  /** What the record is about. */
  topics: string[]
  filing: Filing
}

/** Nothing for records that aren't read. Words that can't be are stored all the same. */
export function findIn(server: Server, calendarId: number, record: Version): RecordFindings | undefined {
  if (!isRead(record)) return undefined
  try {
    const findings = readNumbers(server, calendarId, record)
    const filing = filingOf(server, calendarId, record)
    const keywords = [...new Set([...findings.keywords, ...filing.keywords])]
    const { children } = familyOf(server, calendarId)
    // What is already a keyword is no topic: of ten words with seven known, three are left.
    const topics = keywordsOf(sayIn(record), 10, children).filter((word) => !keywords.includes(word))
    const about = [...findings.doings, ...topics.slice(0, 4)]
    // The joined keywords must follow the spread, or those of the findings alone would stand.
    return { ...findings, keywords, topics: wishesOf(server, calendarId).sort ? about : [], filing }
  } catch (error) {
    server.world.log(`reading a record failed: ${traceOf(error)}`)
    return undefined
  }
}

/** Of a private record nothing is kept here: its phone files it, and keeps its numbers. */
export const findInPrivate = (server: Server, calendarId: number, record: Version) => ({
  DataRecord: readNumbers(server, calendarId, record).sharedQuantity,
  Classification: themesNamed(server, calendarId, record),
})

/**
 * Catches nothing: `findIn` logs a failure, `findInPrivate` passes it on to its caller.
 */
const readNumbers = (server: Server, calendarId: number, record: Version) =>
  findingsOf(wordsFor(server, calendarId, record))

export const wordsFor = (server: Server, calendarId: number, record: Version): Words =>
  [textOf(record), dayOf(record), familyOf(server, calendarId), toldOf(record)]

/** Reads a long record before it is stored, and then waits for a turn. What fails here fails there, too, and is told then. */
export async function prepareReading(author: Author, record: Version, calendarId = Number(record.calendar_id)) {
  await readBefore(author, record, calendarId).catch(() => {})
  await author.server.turns.take(author.userId)
}

async function readBefore({ server, userId }: Author, record: Version, calendarId: number) {
  // A uuid outweighs the id that was passed. If no calendar has it, `readBefore` goes on with 0,
  // not with that id.
  const home = record.calendar_uuid ? calendarWithUuid(server, Number(record.calendar_uuid))?.id : calendarId
  await readAhead(userId, wordsFor(server, home ?? 0, record))
}

/**
 * Counts the stored JSON, names and escapes included, so it is more than what was said.
 */
export const isLong = ({ content, form_name }: Version) =>
  noteForms.includes(String(form_name ?? '')) && String(content ?? '').length > fewLetters

export function isRead(record: Version) {
  // A record without a mode counts as 'cloud'; with any other, such as 'smart', it isn't read.
  const { is_delete, storage_mode = 'cloud', form_name } = record
  const isShared = !is_delete && storage_mode === 'cloud'
  // The key alone decides, whatever its value. Attributes are parsed only once the cheaper checks
  // have passed.
  const isFollowUp = () => 'parent_id_index' in attributesOf(record)
  return isShared && noteForms.includes(String(form_name ?? '')) && !isFollowUp()
}

/**
 * Null falls through to the next date; of a date with a time only the first ten characters stay.
 */
const dayOf = ({ event_date, created_at, updated_at }: Version) =>
  String(event_date ?? created_at ?? updated_at).slice(0, 10)
