import { eventBus } from '#app/base/events.ts'
import { debugLog } from '#app/base/log.ts'
import { getUserId } from '#app/base/login.ts'
import type { WallTime } from '#app/base/time.ts'
import { QNWebSocketStatus } from '#app/link/socket/socket-messages.ts'
import { WebSocketController, WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { dueMessages } from './inbox.ts'
import { ReqUnreadMessage } from './unread-messages.ts'

const beforeAll: WallTime = '1970-01-01 00:00:00.000000'

/** Has the server send what is newer than the messages on this phone. A question that is lost is asked again later. */
export async function requestSyncNewMessage() {
  try {
    const userId = getUserId()
    // Others who use this phone have messages of their own on it.
    const newest = await dueMessages().where({ reviceUserId: userId }).first()
    const lastTime = newest?.updatedAt ?? beforeAll
    WebSocketController.businessInstance.send(ReqUnreadMessage.of({ userId, lastTime, lastId: newest?.remoteId }))
  } catch (error) {
    debugLog('New messages could not be asked for', { error, tag: 'messages' })
  }
}

/** Fetches what came while the phone was away, each time it is back. */
export const followMessages = () =>
  eventBus.on(WebSocketStatusChange, ({ status }) => {
    if (status === QNWebSocketStatus.connected) return requestSyncNewMessage()
  })
