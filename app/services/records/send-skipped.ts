import { debugLog } from '#app/base/log.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { ask } from './send.ts'
import { Trip } from './trip.ts'

/** So many records travel at a time that waited for the network. */
const lanes = 3

const waiting = new Set<number>()
let drivers = 0

/** Sends the records that the uploader left to the socket. It names them again until they are at the server. */
export function sendSkipped(localIds: readonly number[]) {
  for (const localId of localIds) waiting.add(localId)
  for (let free = Math.min(lanes - drivers, waiting.size); free > 0; free--) void drive()
}

async function drive() {
  drivers++
  for (const localId of waiting) {
    waiting.delete(localId)
    await send(localId).catch((error) => debugLog('A record was not sent', { error, tag: 'records' }))
  }
  drivers--
}

async function send(localId: number) {
  const record = await dbMenstruations.get(localId)
  if (!record || record.isSync || record.isPermanentSync || (await record.canSync())) return
  if (!WebSocketController.businessInstance.isConnected || Trip.isUnderway(record)) return
  await ask(record)
  await Trip.whenHeard(record)
}
