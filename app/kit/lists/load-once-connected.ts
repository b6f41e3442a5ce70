import { QNWebSocketStatus } from '#app/link/socket/socket-messages.ts'
import { WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import type { BaseController } from '../controller.ts'
import type { MoreRows } from './more-rows.ts'

/** Rows of the server that didn't come are asked for again once the line is back. */
export const loadOnceConnected = (controller: BaseController, more: MoreRows) =>
  controller.eventListen(WebSocketStatusChange, ({ status }) => {
    if (status === QNWebSocketStatus.connected && more.state === 'failed') return more.load()
  })
