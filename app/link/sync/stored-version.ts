import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'

/** The way on which the server's version came. */
export type Road = 'download' | 'push'

type Stored = Pick<SyncDbInterface, 'isSync' | 'isError' | 'isPermanentSync' | 'isYielding' | 'updatedAt' | 'storageMode'>

/** Whether the server's version takes the place of the stored one. */
export function isReplaced(stored: Stored, arrived: { updatedAt?: string }, road: Road, isPrivate: boolean) {
  const [ours, theirs] = [stored.updatedAt ?? '', arrived.updatedAt ?? '']
  const isInStep = stored.isSync && !stored.isError
  // Pushes overtake each other; downloads come in order, so even an older time is the server's last word.
  if (isInStep) return road === 'push' ? theirs > ours : theirs !== ours
  // An edit on its way up is never weighed here: the server knows which of two edits is the later one.
  const isGoingUp = !stored.isSync && !stored.isPermanentSync && !stored.isYielding
  return !isGoingUp && !isPrivate && theirs > ours
}
