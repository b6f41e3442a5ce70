import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'

/** The sync state of a record changed. */
export class EventTaskSyncState {
  readonly data: SyncDbInterface

  constructor(data: SyncDbInterface) {
    this.data = data
  }
}
