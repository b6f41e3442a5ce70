/*
 * Moves records from one page id to another inside a running transaction, and files notes on a
 * page by a word they carry. Both ways end in putOnPages, which replaces a record's page list,
 * marks it changed and stores it, so that the move is synced too.
 */
import { DbAttributes } from '#app/data/record/db-attributes.ts'
import { getSearchIndexValue } from '#app/data/record/attribute-mixin.ts'
import { changedRules } from '#app/data/record/sync-db-interface.ts'
import { dbCalendarEvents, type DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { voiceForms } from '#app/data/menstruation/voice-record-context.ts'
import { or } from '#app/store/condition.ts'
import type { Transaction } from '#app/store/transaction.ts'

interface Move {
  calendarUuid: number
  from: string | undefined
  to: string | undefined
}

/** Takes the records and countdowns of a page along when its id changes; else nobody would see them there again. */
export function refilePage(tx: Transaction, { calendarUuid, from, to }: Move) {
  // Without both ids, or with equal ones, there is nothing to move.
  if (!from || !to || from === to) return
  const word = getSearchIndexValue(DbAttributes.pageParentId, from)
  // A record may name its page in themeUuids or only in its page attribute, which is found through
  // the search word. Deleted records are moved as well.
  const filed = dbMenstruations.where({ calendarUuid }, ({ themeUuids, words }) => or(themeUuids.has(from), words.has(word)))
  for (const record of tx.find(filed)) refile(tx, record, from, to)
  for (const event of tx.find(dbCalendarEvents.where({ calendarUuid }, ({ themeUuids }) => themeUuids.has(from))))
    putMoved(tx, event, from, to)
}

interface Word {
  calendarUuid: number
  word: string
  pageId: string
}

/** Notes that carry a tag as a word alone get its page, before its name is another one. */
export function fileByWord(tx: Transaction, { calendarUuid, word, pageId }: Word) {
  // Only notes with no form name or a voice form qualify; an accounting entry with the same
  // keyword stays where it is.
  const notes = dbMenstruations.where({ calendarUuid, isDelete: false }, ({ formName }) => formName.isIn(['', ...voiceForms]))
  for (const note of tx.find(notes.where(({ keywords }) => keywords.has(word)))) putOnPages(tx, note, [...note.themeUuids, pageId])
}

function refile(tx: Transaction, record: DbMenstruation, from: string, to: string) {
  // The page attribute is changed only if it names the old page; a record listed there as a second
  // page keeps its parent.
  if (String(record.getAttr(DbAttributes.pageParentId)) === from) record.setPageParent(to)
  putMoved(tx, record, from, to)
}

const putMoved = (tx: Transaction, record: DbMenstruation | DbCalendarEvent, from: string, to: string) =>
  putOnPages(tx, record, record.themeUuids.map((pageId) => (pageId === from ? to : pageId)))

function putOnPages(tx: Transaction, record: DbMenstruation | DbCalendarEvent, pageIds: readonly string[]) {
  // Read before markChanged and put back when storing, so that the move leaves this flag as it
  // was.
  const { isPermanentSync } = record
  // A record on both pages would name the target twice: moving 5 to 9 turns ['5', '9'] into ['9',
  // '9'], then ['9'].
  record.themeUuids = [...new Set(pageIds)]
  record.markChanged()
  tx.put(Object.assign(record, { isPermanentSync }), changedRules)
}
