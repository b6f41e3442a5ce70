import { getUserId } from '#app/base/login.ts'
import { and, or, type Condition, type Tests } from '#app/store/condition.ts'
import { StorageMode } from './storage-mode.ts'
import type { SyncDbInterface } from './sync-db-interface.ts'

interface Entry extends SyncDbInterface {
  userId: number
}

type EntryTests = Tests<Entry, 'storageMode' | 'userId' | 'keeperId' | 'remoteId'>

/**
 * What somebody else who uses this phone has written in private isn't there for its user. An entry that says nothing of
 * who keeps it is older than that note, or a copy of the server's.
 */
export function isForUser(entry: unknown): Condition {
  const { storageMode, userId, keeperId, remoteId } = entry as EntryTests
  const isOpen = and(keeperId.atMost(0), or(remoteId.above(0), userId.atMost(0)))
  return or(storageMode.is(StorageMode.cloud), userId.is(getUserId()), keeperId.is(getUserId()), isOpen)
}
