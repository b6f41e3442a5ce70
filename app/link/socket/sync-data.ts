import { SyncContextResponse, UpdateTableResponse } from './messages/pushes.ts'
import { WebSocketController } from './web-socket-controller.ts'

/** What stores the rows that the server pushes. */
interface PushReceiver {
  receiveServerEvent(data: SyncContextResponse['data']): Promise<unknown>
  receiveUpdateTableResponse(data: UpdateTableResponse['data']): Promise<unknown>
}

/** Messages that come with rows are delivered once the rows are stored. */
export function listenerSyncData({ receiveServerEvent, receiveUpdateTableResponse }: PushReceiver) {
  const socket = WebSocketController.businessInstance
  socket.addListener(UpdateTableResponse, ({ data }) => receiveUpdateTableResponse(data))
  socket.addListener(SyncContextResponse, async ({ data, notification }) => {
    await receiveServerEvent(data)
    for (const { payload } of notification) if (payload) socket.notifyListeners(payload)
  })
}
