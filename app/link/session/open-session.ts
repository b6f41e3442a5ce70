import { ServerEvent, ServerEventType } from '#app/base/app-events.ts'
import { eventBus } from '#app/base/events.ts'
import { toInteger } from '#app/base/json.ts'
import { serverContact } from '../http/server-contact.ts'
import { WebSocketController, WebSocketStatusChange } from '../socket/web-socket-controller.ts'
import { UserSession } from './user-session.ts'

/** Learns who is logged in and follows what changes that; the database must be open. */
export async function openSession() {
  const session = UserSession.instance
  await session.load()
  eventBus.on(WebSocketStatusChange, () => {
    session.set({ networkStatus: WebSocketController.businessInstance.isConnected })
  })
  eventBus.on(ServerEvent, ({ type, data }) => {
    if (type === ServerEventType.newUnreadMessageCount) session.unreadMessageCount = toInteger(data) ?? 0
  })
  serverContact.follow()
  WebSocketController.businessInstance.follow()
}
