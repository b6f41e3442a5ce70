import { eventBus } from '#app/base/events.ts'
import { debugLog } from '#app/base/log.ts'
import { EventLogin } from '#app/data/app-events/event-login.ts'
import { setAssistantRoad } from '#app/data/menstruation/assistant-road.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { setRetrySkipped } from '#app/data/record/event-skip-sync-items.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { saveAll } from '#app/store/row.ts'
import { retryRequestSync } from './send.ts'
import { recordOf, RequestCancelGptRequest } from './requests.ts'
import { sendSkipped } from './send-skipped.ts'
import { noToken, sendAbout, Trip } from './trip.ts'

/** What the socket carried when the app ended goes to the uploader. Whose answer is still to come waits for that. */
async function releaseStranded() {
  const held = await dbMenstruations.where({ isSync: false, isPermanentSync: true }).find()
  const stranded = held.filter(({ isCarried, uuid }) => !isCarried && !Trip.of(uuid))
  for (const record of stranded) record.isPermanentSync = false
  await saveAll(stranded, { isSync: false, silent: true })
}

/** An answer that comes when nobody waits for it any more, as after a restart of the app. */
async function hearLate(answer: object) {
  const uuid = recordOf(answer)
  const record = uuid && !Trip.of(uuid) ? await dbMenstruations.where({ uuid }).first() : undefined
  if (record) await new Trip(record).hearAnswer(answer)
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
      sendAbout(record, new RequestCancelGptRequest(record))
    },
  })
  setRetrySkipped(sendSkipped)
  socket.addListenerToken(noToken, ({ payload }) => hearLate(payload))
  // Nobody else on this phone finds what its owner keeps private.
  eventBus.on(EventLogin, tryToRelease)
  await tryToRelease()
}

/** On a full phone they stay where they are until the next start: what is there can be read all the same. */
const tryToRelease = () =>
  releaseStranded().catch((error) => debugLog('Stranded records were not released', { error, tag: 'records' }))
