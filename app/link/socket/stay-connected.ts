/*
 * Opens and closes the link as login, network and app state change, and asks for a first
 * connection at once. Leaving the app closes the link only after a pause, whose single timer is
 * shared by the module.
 */
import { clock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { EventLogin } from '#app/data/app-events/event-login.ts'
import { EventLogout } from '#app/data/app-events/event-logout.ts'
import { connectivity } from '#app/platform/connectivity.ts'
import { lifecycle, type LifecycleState } from '#app/platform/lifecycle.ts'
import type { WebSocketController } from './web-socket-controller.ts'

const longestPause = 10_000
let cancelPause: Cancel | undefined

export function stayConnected(socket: WebSocketController) {
  eventBus.on(EventLogin, () => {
    socket.onDisconnect()
    socket.onReconnect()
  })
  eventBus.on(EventLogout, () => socket.onDisconnect())
  connectivity.onChange((isOnline) => (isOnline ? socket.onReconnect() : socket.onDisconnect()))
  lifecycle.onChange((state) => socket.isHeld || followApp(state, socket))
  socket.onReconnect()
}

/** A short look at another app costs no connection. */
function followApp(state: LifecycleState, socket: WebSocketController) {
  cancelPause?.()
  if (state !== 'paused') return socket.onReconnect()
  // The state is asked again because a return while isHeld is set never gets here to cancel the
  // timer. Otherwise, coming back 4_000 into the pause cancels it and the link stays.
  cancelPause = clock.after(longestPause, () => lifecycle.value === 'paused' && socket.onDisconnect())
}
