import type { Server } from '../server.ts'
import { rowWithId } from '../sync/rows.ts'
import { attributesOf } from './record-text.ts'

export interface Wishes {
  /** Write an answer. */
  echo: boolean
  /** Name keywords, and file records under themes. */
  sort: boolean
}

/** What the members of a calendar want the assistant to do. */
export function wishesOf(server: Server, calendarId: number): Wishes {
  const { aiEcho = true, aiCategory = true } = attributesOf(rowWithId(server, calendarId)?.version ?? {})
  return { echo: !!aiEcho, sort: !!aiCategory }
}
