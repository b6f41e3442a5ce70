import { hasSameContent } from '#app/data/record/join-versions.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'

/** Whether the server's version takes the place of a stored one with which it isn't joined. */
export function isReplaced(stored: SyncDbInterface, arrived: SyncDbInterface) {
  const [ours, theirs] = [stored.updatedAt ?? '', arrived.updatedAt ?? '']
  const isGoingUp = !stored.isSync && !stored.isPermanentSync
  // What came back to a server that had lost it was read anew: perhaps with the very same time.
  return !isGoingUp && (theirs > ours || (theirs === ours && !hasSameContent(stored, arrived)))
}
