/*
 * Runs the app's database host on an engine that can die before a statement, and reports what the
 * user saved. Rows that the user saves are read before the save runs and again once its
 * transaction has returned; the two versions are compared, and a real edit goes to hearSaved. Both
 * classes share one Storage, which decides on death and receives the reports.
 */
import '#app/data/document/join-documents.ts'
import '#app/data/words/pinyin.ts'
import '#app/shell/schema.ts'
import { collectionNamed } from '#app/store/collection.ts'
import { Database } from '#app/store/database.ts'
import type { SqlValue } from '#app/store/engine.ts'
import { DatabaseHost } from '#app/store/host.ts'
import { NodeEngine } from '#app/store/node-engine.ts'
import type { Port } from '#app/store/protocol.ts'
import { createRow, type RowWrite } from '#app/store/row-values.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { isSyncTable, type SyncTable } from '#protocol/synced-tables.ts'
import { read, type Version } from './contents.ts'
import { enterWorld, type Surroundings } from './thread.ts'

export interface Storage {
  path: string
  /** Asked before each statement: the phone may die here. */
  live(): void
  /** Hears of each version that the user has saved, once it is on the disk. */
  hearSaved(table: SyncTable, version: Version, madeFrom?: Version): void
}

class MortalEngine extends NodeEngine {
  private storage: Storage
  private isOpen = true
  onCommit = () => {}

  constructor(storage: Storage) {
    super(storage.path)
    this.storage = storage
  }

  override run(sql: string, values?: readonly SqlValue[]) {
    this.live()
    super.run(sql, values)
  }

  override transact<T>(work: () => T): T {
    const result = super.transact(work)
    // Not reached when the transaction throws, so a save that failed is not reported.
    this.onCommit()
    return result
  }

  /** Whatever wasn't committed is gone. */
  end() {
    // A dead engine may be ended again, by a later statement or by the phone; disconnect runs only
    // once.
    if (this.isOpen) this.disconnect()
    this.isOpen = false
  }

  private live() {
    try {
      this.storage.live()
    } catch (error) {
      this.end()
      throw error
    }
  }
}

class WatchedDatabase extends Database {
  private watched: MortalEngine
  private storage: Storage

  constructor(engine: MortalEngine, storage: Storage) {
    super(engine)
    this.watched = engine
    this.storage = storage
  }

  override run(procedure: string, args: unknown, origin: string) {
    // The page opens its port as main; saves from other origins still run but aren't reported.
    const isByUser = procedure === 'saveRows' && origin === 'main'
    const writes = isByUser ? (args as RowWrite[]).filter(({ collection }) => isSyncTable(collection)) : []
    const before = writes.map((write) => this.see(write))
    // Replaces the callback of the call before even when writes is empty, or later commits would
    // report old writes again.
    this.watched.onCommit = () => writes.forEach((write, index) => this.tell(write, before[index]))
    return super.run(procedure, args, origin)
  }

  /** A save that changes nothing is no version. */
  private tell(write: RowWrite, before?: Version) {
    const version = this.see(write)!
    // updatedAt is left out: a row saved again with only a newer time gives equal text and isn't
    // reported.
    const seen = ({ written, isDelete, photos, lines }: Version) => JSON.stringify([written, isDelete, photos, lines])
    const isEdit = !before || seen(version) !== seen(before)
    if (isEdit) this.storage.hearSaved(write.collection as SyncTable, version, before)
  }

  private see({ collection, localId }: Pick<RowWrite, 'collection' | 'localId'>) {
    const schema = collectionNamed(collection)
    const values = this.row(schema, localId)
    return values && read(createRow(schema, values) as SyncDbInterface)
  }
}

export function startDatabase(surroundings: Surroundings, storage: Storage) {
  enterWorld(surroundings)
  const engine = new MortalEngine(storage)
  const host = new DatabaseHost(new WatchedDatabase(engine, storage))
  return { connect: (port: Port) => host.connect(port), end: () => engine.end() }
}
