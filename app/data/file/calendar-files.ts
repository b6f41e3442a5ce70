import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { StorageMode } from '#app/data/record/storage-mode.ts'
import { saveAll } from '#app/store/row.ts'
import { dbFileInfos, type DbFileInfo } from './db-file-info.ts'

/** For `new DbFileInfo(sourceType, inCalendar(calendar))`: the file stays on the phone if the calendar does. */
export const inCalendar = (calendar: DbAppsCalendar) => ({
  calendarId: calendar.remoteId ?? 0,
  calendarUuid: calendar.uuid,
  storageMode: calendar.getStorageModel(),
})

/** The user lets the calendar's private entries go to the server: their files follow. */
export async function shareFiles({ uuid: calendarUuid }: DbAppsCalendar) {
  const files = await dbFileInfos.where({ calendarUuid, storageMode: StorageMode.local }).find()
  files.forEach(letGo)
  await saveAll(files, { isSync: false })
}

/** The file may leave the phone; it does so once it is saved. */
export function letGo(file: DbFileInfo) {
  Object.assign(file, { storageMode: StorageMode.cloud, isPermanentSync: false })
}
