import { isInStep } from '#app/data/record/join-versions.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'

/** The way on which the server's version came. */
export type Road = 'download' | 'push'

type Stored = Pick<SyncDbInterface, 'isSync' | 'isError' | 'isPermanentSync' | 'updatedAt'>

/** Whether the server's version takes the place of a stored one with which it isn't joined. */
export function isReplaced(stored: Stored, arrived: { updatedAt?: string }, road: Road) {
  const [ours, theirs] = [stored.updatedAt ?? '', arrived.updatedAt ?? '']
  // Pushes overtake each other; downloads come in order, so even an older time is the server's last word.
  if (isInStep(stored)) return road === 'push' ? theirs > ours : theirs !== ours
  const isGoingUp = !stored.isSync && !stored.isPermanentSync
  return !isGoingUp && theirs > ours
}
