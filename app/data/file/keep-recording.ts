import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { inCalendar } from './calendar-files.ts'
import { DbFileInfo } from './db-file-info.ts'
import { DbFileInfoSourceType } from './file-kinds.ts'
import { loadFile } from './local-copy.ts'

/** Stores the recording on this phone, from where it goes to the server with its record. Answers with its address. */
export async function keepRecording(recording: File, calendar: DbAppsCalendar) {
  const info = new DbFileInfo(DbFileInfoSourceType.record, inCalendar(calendar))
  await loadFile(info, recording, { isLoadAudioDuration: true })
  await info.save()
  return info.getNetworkUri()
}
