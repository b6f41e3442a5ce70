import type { Server } from '../server.ts'
import { rowWithId } from '../sync/rows.ts'
import type { Wishes } from './answer.ts'

/** What the members of a calendar want the assistant to do. */
export function wishesOf(server: Server, calendarId: number): Wishes {
  const settings = JSON.parse(String(rowWithId(server, calendarId)?.version.attribute || '{}'))
  const { aiEcho = true, aiCategory = true } = settings
  return { echo: aiEcho, sort: aiCategory }
}
