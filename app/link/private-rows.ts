import { writeJson, type JsonMap } from '#app/base/json.ts'
import { EventType, type DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { DbMenstruationAttributes } from '#app/data/menstruation/attributes.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { lastAgreed } from '#app/data/record/join-versions.ts'
import { StorageMode } from '#app/data/record/storage-mode.ts'
import { syncedColumns, type SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { and, not, or, type Condition, type Tests } from '#app/store/condition.ts'
import { memoryOf } from '#app/store/row.ts'
import { createRow } from '#app/store/row-values.ts'
import type { SyncTable } from '#protocol/synced-tables.ts'
import type { UploadColumns } from './sync/own-rows.ts'

/**
 * What leaves this phone of rows, and in which form. Of private ones the server gets deletions that it must know of, and
 * the assistant the words of those that it may read. Files have their door in `files/upload-file.ts`.
 */
type Tested = Tests<SyncDbInterface, UploadColumns>

const isShared = ({ storageMode }: Tested) => storageMode.is(StorageMode.cloud)
const isDeletion = ({ isDelete, remoteId }: Tested) => and(isDelete.is(true), remoteId.above(0))

const isMemo = (row: unknown) => (row as Tests<DbCalendarEvent, 'eventType'>).eventType.has(EventType.notes)

type Rule = ((row: Tested) => Condition)[]

/** For tables in which nothing is written in private. */
const everything: Rule = []

/** The rows that may be uploaded. */
export const maySend: Record<SyncTable, Rule> = {
  DbTags: everything,
  DbAppsCalendar: everything,
  DbCalendarEvent: [(row) => or(isShared(row), isDeletion(row), not(isMemo(row)))],
  DbMenstruation: [(row) => or(isShared(row), isDeletion(row))],
  DbMenstruationCalendar: everything,
  DbCalendarUserIndex: everything,
  DbComments: everything,
  DbChatSession: everything,
  DbChatLogs: everything,
}

/** Those, and records that are waiting for the assistant to read them. */
export function mayLeave(table: SyncTable): Rule {
  if (table !== 'DbMenstruation') return maySend[table]
  const isForReading = (row: unknown) => (row as Tests<DbMenstruation, 'isForReading'>).isForReading.is(true)
  return [(row) => or(...maySend[table].map((test) => test(row)), isForReading(row))]
}

/** The row for the server; of a private one nothing but which it is. */
export const wireOf = (row: SyncDbInterface): JsonMap => ({
  ...(row.isPrivate ? bare(row) : row).toJson(),
  // If another version stands by then, the server leaves that and answers with it.
  known_at: lastAgreed(row).updatedAt ?? null,
})

/** The record for the assistant; of a private one what was written and the task it answers, without photos, recordings and places. */
export function readableOf(record: DbMenstruation): JsonMap {
  if (!record.isPrivate) return wireOf(asStored(record))
  const { formName, formKey } = record
  const { say, tags, textIsNeedAiAnalysis } = record.voiceRecordContext
  const words = { say, tags, text_is_need_ai_analysis: textIsNeedAiAnalysis }
  const { todayTaskId } = DbMenstruationAttributes
  const attribute = writeJson({ [todayTaskId]: record.getAttr(todayTaskId) })
  return { ...bare(record).toJson(), form_name: formName, content: writeJson({ [formKey]: words }), attribute }
}

/** What is still being typed goes up when it is saved: sent twice, it would stand twice. */
function asStored(record: DbMenstruation) {
  const { stored } = memoryOf(record)
  return stored ? Object.assign(createRow(record.getSchema(), stored) as DbMenstruation, { localId: record.localId }) : record
}

function bare(row: SyncDbInterface) {
  const bare = new (row.getSchema().type as unknown as new () => SyncDbInterface)()
  const kept = [...Object.keys(syncedColumns), 'localId', 'calendarUuid', 'userId'] as (keyof SyncDbInterface)[]
  return Object.assign(bare, Object.fromEntries(kept.map((name) => [name, row[name]])))
}
