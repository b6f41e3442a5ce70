import { commit } from '../sync/feed.ts'
import type { Connection } from './connection.ts'

/** Answers one kind of request. */
export interface Handler {
  /** The name of the answer, which may depend on what was asked; without one there is none. */
  response?: string | ((data: never) => string)
  answer(connection: Connection, data: never, asked: { token: number; calendarId: number }): unknown
}

/** What changes something: all of it is kept, or none. */
export const saving = <T>({ server, device }: Connection, work: () => T) => commit(server, device.id, work)
