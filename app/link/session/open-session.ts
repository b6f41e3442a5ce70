import { eventBus } from '#app/base/events.ts'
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
  serverContact.follow()
  WebSocketController.businessInstance.follow()
}
