/*
 * Gives a first impression of a record at once from the word lists, and improves it in the
 * background when the mind has read the record. The caller gets one object that changes under its
 * hands, and can await `areTaken` to have the better impression. Numbers that were found are
 * stored in the feed at the end, but only if the record still says what was read.
 */
import { traceOf } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import { commit } from '../sync/feed.ts'
import { rowWithId } from '../sync/rows.ts'
import { revise, type Version } from '../sync/versions.ts'
import type { Reading } from './analyses.ts'
import { impressionIn } from './answer.ts'
import { withAttributes, withTold } from './found-fields.ts'
import type { Impression, Mind } from './mind.ts'
import type { Told } from './reading/told.ts'
import { isLong, prepareReading, wordsFor } from './record-findings.ts'
import { attributesOf, readRecord, textOf } from './record-text.ts'
import { saveTold } from './save-record.ts'
import { wishesOf } from './wishes.ts'
import { moodAndWords } from './word-lists.ts'

/** What is noted of a record: first what the word lists say, then what the mind does. */
export function takeNotes(author: Author, { id, calendarId, version }: Reading, mind: Mind) {
  const { server } = author
  const record = readRecord(version)
  const inShort = (impression: Impression) => impressionIn(record, impression, wishesOf(server, calendarId))
  const words = wordsFor(server, calendarId, version)
  const notes = { impression: inShort(moodAndWords(record, words)), version }
  const take = async () => {
    const { numbers, ...impression } = await mind.read(author, record, words)
    // From here on the caller sees the mind's impression, even if a later step fails.
    notes.impression = inShort(impression)
    // A reading without numbers only changes the impression in hand; nothing is stored.
    if (!numbers) return
    notes.version = withTold(version, numbers)
    if (isLong(version)) await prepareReading(author, notes.version, calendarId)
    if (id !== undefined) commit(server, 0, () => keepNotes(server, id, { ...notes, numbers }))
  }
  // A failed reading doesn't reject `areTaken`: the impression noted so far stays in use.
  const areTaken = take().catch((error) => {
    if (server.database.isOpen) server.world.log(`taking notes of a record failed: ${traceOf(error)}`)
  })
  // It must be `notes` itself and not a copy, or what `take` sets later would never reach the
  // caller.
  return Object.assign(notes, { areTaken })
}

interface Notes {
  /** The record as it was read. */
  version: Version
  impression: ReturnType<typeof impressionIn>
  numbers: Told
}

/** Unless the record says something else by now. */
function keepNotes(server: Server, rowId: number, { version, impression, numbers }: Notes) {
  const row = rowWithId(server, rowId)
  // The model may take minutes, and meanwhile the record can be deleted or rewritten; numbers from
  // the old text would then be wrong.
  if (!row || row.version.is_delete || textOf(row.version) !== textOf(version)) return
  const { GptAnalyzeResults: answered } = attributesOf(row.version)
  // Changes start from the row as it is now, so edits to other fields survive. The impression goes
  // only into an analysis that exists already.
  const changes = answered ? withAttributes(row.version, { GptAnalyzeResults: { ...answered, ...impression } }) : {}
  saveTold(server, { ...row, version: revise(row.version, changes) }, numbers)
}
