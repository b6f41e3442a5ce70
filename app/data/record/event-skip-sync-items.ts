import { toMap, type JsonMap } from '#app/base/json.ts'
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { runOnMain } from '#app/base/thread.ts'
import { registerType, typeNameOf } from '#app/base/types.ts'
import type { SyncDbInterface } from './sync-db-interface.ts'

let retry: (localIds: number[]) => unknown = () => {}

/** The record service says how records are sent that the uploader had to leave out. */
export function setRetrySkipped(retrySkipped: typeof retry) {
  retry = retrySkipped
}

/** Hands the records that refused their upload from the sync worker to the main thread. */
export class EventSkipSyncItems extends BaseThreadStaticMethod {
  static override readonly typeName = 'EventSkipSyncItems'
  /** The class name of each record by its local id. */
  skippedItems = new Map<number, string>()

  override toJson(): JsonMap {
    return { ...super.toJson(), skippedItems: Object.fromEntries(this.skippedItems) }
  }

  override read(json: JsonMap) {
    super.read(json)
    const items = Object.entries(toMap(json.skippedItems) ?? {})
    this.skippedItems = new Map(items.map(([localId, name]) => [Number(localId), String(name)]))
  }

  override async run() {
    if (this.skippedItems.size) await retry([...this.skippedItems.keys()])
  }
}
registerType(EventSkipSyncItems)

export function notifySkipSync(records: readonly SyncDbInterface[]) {
  const task = new EventSkipSyncItems()
  task.skippedItems = new Map(records.map((record) => [record.localId, typeNameOf(record) ?? '']))
  runOnMain(task)
}
