import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'

/** Sends the user to the camera or to a file dialog: that he leaves the app for it neither locks nor disconnects it. */
export async function detour<T>(leave: () => Promise<T>) {
  const socket = WebSocketController.businessInstance
  socket.isHeld = true
  try {
    return await leave()
  } finally {
    socket.isHeld = false
  }
}
