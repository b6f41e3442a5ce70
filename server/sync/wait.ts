import { isMember } from '../calendars/members.ts'
import type { Call } from '../server.ts'
import { byKind, type RowsByKind } from './feed.ts'
import { rowWithId } from './rows.ts'

/** Less than the phone waits. */
const longestWait = 55_000

/** Answers with what changes next, or with what the phone was told to wait for and has missed. */
export async function waitForRows(call: Call) {
  const rows = missed(call) ?? (await nextRows(call))
  return rows ? { action: 'data', data: rows } : { action: 'continue' }
}

/** Somebody else may have used the device when it began to wait. */
function missed({ server, device, userId }: Call) {
  const finished = server.analyses.takeFinished(device.id).flatMap((id) => rowWithId(server, id) ?? [])
  const rows = finished.filter(({ calendarId }) => isMember(server, calendarId, userId))
  return rows.length ? byKind(rows) : undefined
}

function nextRows({ server, userId, device }: Call) {
  const { promise, resolve } = Promise.withResolvers<RowsByKind | undefined>()
  const cancelTimer = server.world.after(longestWait, () => resolve(undefined))
  const cancel = server.feed.listen({ userId, deviceId: device.id, hear: resolve })
  return promise.finally(() => {
    cancelTimer()
    cancel()
  })
}
