import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { staysHere, StorageMode } from '#app/data/record/storage-mode.ts'
import { cloudEntriesWith } from './cloud-entries.ts'
import { findCompanion } from './companions.ts'
import type { DbFileInfo } from './db-file-info.ts'
import { waitingFiles } from './waiting-files.ts'

/**
 * For `new DbFileInfo(sourceType, inCalendar(calendar))`: the file stays on the phone if the calendar's entries do. What
 * is for everybody lies in no calendar.
 */
export const inCalendar = (calendar?: DbAppsCalendar, storageMode = calendar?.getStorageModel() ?? StorageMode.cloud) => ({
  calendarId: calendar?.remoteId ?? 0,
  calendarUuid: calendar?.uuid ?? 0,
  storageMode,
})

/**
 * Of the files that an entry is going to show those that were made while its calendar had another mode, with the entry's.
 * They aren't saved yet.
 */
export async function followEntry(references: readonly string[], storageMode: StorageMode): Promise<DbFileInfo[]> {
  const files = await waitingFiles(references)
  const companions = await Promise.all(files.map(findCompanion))
  const others = [...files, ...companions].filter((file) => file && !file.isSync && file.storageMode !== storageMode) as DbFileInfo[]
  const shared = await Promise.all(others.map((file) => staysHere(storageMode) && isShared(file)))
  const followers = others.filter((_, index) => !shared[index])
  for (const file of followers) Object.assign(file, { storageMode, ...(!staysHere(storageMode) && { isPermanentSync: false }) })
  return followers
}

/** Another entry takes it to the server. */
async function isShared(file: DbFileInfo) {
  const [records, memos] = cloudEntriesWith(file)
  return (await records.count()) + (await memos.count()) > 0
}
