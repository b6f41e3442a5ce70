import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'

type Stored = Pick<SyncDbInterface, 'isSync' | 'isPermanentSync' | 'updatedAt'>

/** Whether the server's version takes the place of a stored one with which it isn't joined. */
export function isReplaced(stored: Stored, arrived: { updatedAt?: string }) {
  const [ours, theirs] = [stored.updatedAt ?? '', arrived.updatedAt ?? '']
  const isGoingUp = !stored.isSync && !stored.isPermanentSync
  return !isGoingUp && theirs > ours
}
