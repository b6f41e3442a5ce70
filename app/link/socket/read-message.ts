import { toMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { readerNamed } from '#app/base/types.ts'
import { WebSocketErrorResponse } from './messages/web-socket-error-response.ts'

/** The message as an object, or an error when the app can't make one of it. */
export function readMessage(name: string, data: unknown): object {
  try {
    const json = toMap(data)
    const read = readerNamed(name)
    if (json && read) return read(json)
  } catch (error) {
    debugLog(`${name} can't be read`, { error, tag: 'socket' })
  }
  return new WebSocketErrorResponse({ error: '客户端发生错误', data })
}
