import { debugLog } from '#app/base/log.ts'
import { add, now } from '#app/base/time.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { uploadNow } from '#app/link/files/upload-now.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'

/** Others shall get the picture before the calendar that shows it, but no name waits longer for that. */
const longestWait = { seconds: 15 }

export async function saveCalendarFace(calendar: DbAppsCalendar, file: DbFileInfo) {
  const syncAt = add(now(), longestWait)
  const change = () => Object.assign(calendar, { avatar: file.getNetworkUri(), syncAt })
  if (await saveChange(calendar, change)) void sendFirst(file, calendar)
}

/** Without a link both go up by themselves; a try that fails would only delay the file. */
async function sendFirst(file: DbFileInfo, calendar: DbAppsCalendar) {
  const { syncAt } = calendar
  if (!WebSocketController.businessInstance.isConnected) return
  try {
    await uploadNow(file)
    if (calendar.syncAt !== syncAt) return
    calendar.syncAt = undefined
    await calendar.save({ isSync: false, only: ['syncAt'] })
  } catch (error) {
    debugLog('A calendar goes up later than it could', { error, tag: 'calendars' })
  }
}
