import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'

type Version = Pick<SyncDbInterface, 'remoteId' | 'updatedAt'>
type Stored = Version & Pick<SyncDbInterface, 'isSync' | 'isPermanentSync'>

/** Whether the server's version takes the place of a stored one with which it isn't joined. */
export function isReplaced(stored: Stored, arrived: Version) {
  const [ours, theirs] = [stored.updatedAt ?? '', arrived.updatedAt ?? '']
  const isGoingUp = !stored.isSync && !stored.isPermanentSync
  // What came back to a server that had lost it has another id, and was read anew: perhaps with the very same time.
  const isBack = theirs === ours && arrived.remoteId !== stored.remoteId
  return !isGoingUp && (theirs > ours || isBack)
}
