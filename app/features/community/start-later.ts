import { eventBus } from '#app/base/events.ts'
import { WebSocketController, WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { finishBeforeLogout } from '#app/services/account/before-logout.ts'
import { tellLeftDeeds, tellLeftDeletions } from './cache/tell-deed.ts'

/** Hearts that were given, and posts that were deleted, without a network. */
export function start() {
  const tell = () => WebSocketController.businessInstance.isConnected && tellLeftDeeds()
  eventBus.on(WebSocketStatusChange, tell)
  finishBeforeLogout(tellLeftDeletions)
  return tell()
}
