/*
 * Builds the queries for undeleted entries in cloud mode whose text mentions a file. They are
 * returned unrun, so the caller decides whether to count or to load.
 */
import { dbCalendarEvents } from '#app/data/events/db-calendar-event.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { StorageMode } from '#app/data/record/storage-mode.ts'
import type { DbFileInfo } from './db-file-info.ts'

/** The entries that take a file to the server: records, and memos. */
export function cloudEntriesWith({ userId, uniqueNumber }: DbFileInfo) {
  // The closing dot ends the number, so 12 doesn't match 123.
  const file = `${userId}-${uniqueNumber}.`
  const inCloud = { isDelete: false, storageMode: StorageMode.cloud }
  const records = dbMenstruations.where(inCloud, ({ dataString }) => dataString.contains(file))
  const memos = dbCalendarEvents.where(inCloud, ({ remark }) => remark.contains(file))
  return [records, memos] as const
}
