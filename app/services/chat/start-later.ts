import { clock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { EventLogout } from '#app/data/app-events/event-logout.ts'
import { WebSocketController, WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { sendUnanswered, stopHearing } from './ask.ts'

/** Answers that were given meanwhile come with the sync. */
const patience = 3000

/** What was said without a network, or before the app was ended, isn't lost. */
export function start() {
  const socket = WebSocketController.businessInstance
  const sendSoon = () => socket.isConnected && clock.after(patience, () => socket.isConnected && sendUnanswered())
  eventBus.on(WebSocketStatusChange, sendSoon)
  eventBus.on(EventLogout, stopHearing)
  sendSoon()
}
