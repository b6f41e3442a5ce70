import type { JsonMap } from '#app/base/json.ts'

/** The session as workers get it: a copy of the moment, in memory only, never stored or logged. */
interface CopiedSession {
  snapshot(): JsonMap
  restore(copy: JsonMap): void
}

let session: CopiedSession | undefined

/** Every thread names its session here once, before the first task. */
export function provideSession(source: CopiedSession) {
  session = source
}

export const copySession = (): JsonMap => session?.snapshot() ?? {}

export const restoreSession = (copy: JsonMap) => session?.restore(copy)
