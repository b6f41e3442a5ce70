import { eventBus } from '#app/base/events.ts'
import { toList, toText, type JsonMap } from '#app/base/json.ts'
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { runOnMain } from '#app/base/thread.ts'
import { registerType } from '#app/base/types.ts'
import { EventTaskSyncState } from '#app/data/app-events/event-task-sync-state.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { allCollections, collectionNamed } from '#app/store/collection.ts'

/** Rows that the server sent on its own, such as the answers of the assistant. */
export class EventNewDbSyncItem {
  readonly items: SyncDbInterface[]

  constructor(items: SyncDbInterface[]) {
    this.items = items
  }
}

/** Tells the page of rows that were just stored; its listeners get the live objects. */
class AnnounceRows extends BaseThreadStaticMethod {
  static override readonly typeName = 'AnnounceRows'
  table = ''
  localIds: number[] = []
  /** They came on their own, not because this phone asked. */
  isPushed = false

  static of(values: Partial<AnnounceRows>) {
    return Object.assign(new AnnounceRows(), values)
  }

  override toJson(): JsonMap {
    const { table, localIds, isPushed } = this
    return { ...super.toJson(), table, localIds, isPushed }
  }

  override read(json: JsonMap) {
    super.read(json)
    this.table = toText(json.table) ?? ''
    this.localIds = toList(json.localIds, Number)
    this.isPushed = json.isPushed === true
  }

  override async run() {
    if (!allCollections().has(this.table)) return
    const rows = await collectionNamed(this.table).getMany(this.localIds)
    const stored = rows.filter((row) => row !== undefined) as SyncDbInterface[]
    if (this.isPushed) eventBus.fire(new EventNewDbSyncItem(stored))
    else if (stored.length) eventBus.fire(new EventTaskSyncState(stored.at(-1)!))
  }
}
registerType(AnnounceRows)

export const announceSynced = (table: string, localIds: readonly number[]) =>
  runOnMain(AnnounceRows.of({ table, localIds: localIds.slice(-1) }))

export const announcePushed = (table: string, localIds: number[]) =>
  runOnMain(AnnounceRows.of({ table, localIds, isPushed: true }))
