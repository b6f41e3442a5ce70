import type { JsonMap } from '#app/base/json.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { UserSession } from './user-session.ts'

/** Keeps the copy of a long-lived worker in step: it hears of several changes at once. */
export function followSession(send: (copy: JsonMap) => void): Cancel {
  let isWaiting = false
  return UserSession.instance.onChange(() => {
    if (isWaiting) return
    isWaiting = true
    queueMicrotask(() => {
      isWaiting = false
      send(UserSession.instance.toJson())
    })
  })
}
