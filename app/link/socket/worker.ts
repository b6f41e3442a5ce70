/*
 * Runs the socket in a thread of its own: posted orders go to `take`, and news is posted back.
 */
import { setThreadName } from '#app/base/log.ts'
import { serveSocket } from './serve-socket.ts'
import type { SocketOrder } from './socket-messages.ts'

setThreadName('WebSocketController')
const { take } = serveSocket((news) => postMessage(news))
addEventListener('message', ({ data }: MessageEvent<SocketOrder>) => take(data))
