/*
 * Turns orders into calls on a single WebsocketService that lives in this closure. Any order
 * before the first credentials throws, because there is no service yet.
 */
import type { SocketNews, SocketOrder } from './socket-messages.ts'
import { WebsocketService } from './web-socket-service.ts'

/** Does what the page orders; the first order brings the credentials. */
export function serveSocket(tell: (news: SocketNews) => void) {
  let service: WebsocketService | undefined
  return {
    take(order: SocketOrder) {
      if ('credentials' in order) {
        service ??= new WebsocketService(order.credentials, order.address, tell)
        // Later credentials reach the existing service here; their address is ignored.
        service.credentials = order.credentials
      } else if ('request' in order) service!.send(order.request)
      else if ('speech' in order) service!.sendRaw(order.speech, order.token)
      else void service!.connect()
    },
    close: () => service?.close(),
  }
}
