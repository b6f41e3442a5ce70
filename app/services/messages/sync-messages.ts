import { eventBus } from '#app/base/events.ts'
import { debugLog } from '#app/base/log.ts'
import { getUserId } from '#app/base/login.ts'
import { add, now } from '#app/base/time.ts'
import { dbMessages, systemMessage } from '#app/data/messages/db-messages.ts'
import { QNWebSocketStatus } from '#app/link/socket/socket-messages.ts'
import { WebSocketController, WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { and, or } from '#app/store/condition.ts'
import { ReqUnreadMessage } from './unread-messages.ts'

/** Has the server send what is newer than the messages on this phone. A question that is lost is asked again later. */
export async function requestSyncNewMessage() {
  try {
    const [userId, time] = [getUserId(), now()]
    const newest = await newestMessage(userId, time)
    const lastTime = newest?.updatedAt ?? add(time, { hours: -24 })
    WebSocketController.businessInstance.send(ReqUnreadMessage.of({ userId, lastTime, lastId: newest?.remoteId }))
  } catch (error) {
    debugLog('New messages could not be asked for', { error, tag: 'messages' })
  }
}

const newestMessage = (userId: number, time: string) =>
  dbMessages
    .where({ isDelete: false })
    .where(({ reviceUserId, msgType, reminder }) =>
      and(or(reviceUserId.is(userId), msgType.is(systemMessage)), reminder.below(time)),
    )
    .sort('-updatedAt')
    .first()

/** Fetches what came while the phone was away, each time it is back. */
export const followMessages = () =>
  eventBus.on(WebSocketStatusChange, ({ status }) => {
    if (status === QNWebSocketStatus.connected) return requestSyncNewMessage()
  })
