import { eventBus } from '#app/base/events.ts'
import { toMap } from '#app/base/json.ts'
import { fireOnMain, isMainThread } from '#app/base/thread.ts'
import { ServerEvent } from '#app/data/app-events/server-event.ts'
import { headers } from '#protocol/names.ts'
import type { HttpReply } from './transport.ts'

/** The server tells news beside any reply; a worker's replies tell the page, too. */
export function fireServerEvents(reply: HttpReply) {
  for (const [type, data] of Object.entries(toMap(reply.header(headers.event)) ?? {})) {
    const event = ServerEvent.fromJson({ type, data })
    eventBus.fire(event)
    if (!isMainThread()) fireOnMain(event)
  }
}
