/*
 * Calls back when loading a picture again may succeed. Two sources feed one callback: the socket
 * reporting that it is connected, and, where the source names a stored file, a watch on the file
 * records. Both belong to one lifetime, so the returned cancel ends them together.
 */
import { eventBus } from '#app/base/events.ts'
import { Lifetime, type Cancel } from '#app/base/lifetime.ts'
import { dbFileInfos } from '#app/data/file/db-file-info.ts'
import { readReference, type NamedFile } from '#app/data/file/file-reference.ts'
import { QNWebSocketStatus } from '#app/link/socket/socket-messages.ts'
import { WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'

/** Hears when a picture that couldn't be loaded may be there: the server is back, or has got the file. */
export function onSecondChance(source: string, hear: () => void): Cancel {
  const life = new Lifetime()
  life.own(eventBus.on(WebSocketStatusChange, ({ status }) => status === QNWebSocketStatus.connected && hear()))
  const named = readReference(source)
  // A source that isn't such a reference waits for the connection alone.
  if (named) life.own(onArrival(named, hear))
  return () => life.close()
}

function onArrival({ userId, uniqueNumber }: NamedFile, hear: () => void) {
  // The query runs again at each change, so it also finds a record that is marked as synced only
  // later.
  const file = dbFileInfos.where({ userId, uniqueNumber, isSync: true })
  return dbFileInfos.watch(async ({ put }) => {
    const sent = await file.first()
    // Changes to other files end here without a call.
    if (sent && put.includes(sent.localId)) hear()
  })
}
