import { debugLog } from '#app/base/log.ts'
import { setAssistantRoad } from '#app/data/menstruation/assistant-road.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { setRetrySkipped } from '#app/data/record/event-skip-sync-items.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { saveAll } from '#app/store/row.ts'
import { retryRequestSync } from './send.ts'
import { RequestCancelGptRequest } from './requests.ts'
import { sendSkipped } from './send-skipped.ts'
import { Trip } from './trip.ts'

/** What the socket carried when the app ended goes to the uploader. */
async function releaseStranded() {
  const held = await dbMenstruations.where({ isSync: false, isPermanentSync: true }).find()
  const stranded = held.filter(({ isCarried, isError }) => !isCarried && !isError)
  for (const record of stranded) record.isPermanentSync = false
  await saveAll(stranded, { isSync: false, silent: true })
}

/** From now on records travel over the socket. The database must be open, and the sync not yet started. */
export async function openRecordServices() {
  const socket = WebSocketController.businessInstance
  setAssistantRoad({
    isOpen: () => socket.isConnected,
    retry: (record, action) =>
      retryRequestSync(record, { action }).catch((error) =>
        debugLog('A record was not sent again', { error, tag: 'records' }),
      ),
    cancel(record) {
      Trip.cancel(record)
      socket.send(new RequestCancelGptRequest(record), { calendarId: record.calendarId })
    },
  })
  setRetrySkipped(sendSkipped)
  await releaseStranded()
}
