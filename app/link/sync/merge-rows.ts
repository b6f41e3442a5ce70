import { generateUniqueId2 } from '#app/base/ids.ts'
import { writeAgreed } from '#app/data/record/agreed.ts'
import { isInStep, isLater, isNews, joinVersions } from '#app/data/record/join-versions.ts'
import type { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { collectionNamed, type Collection } from '#app/store/collection.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { memoryOf } from '#app/store/row.ts'
import { createRow, type RowValues } from '#app/store/row-values.ts'
import type { Transaction } from '#app/store/transaction.ts'
import { isSyncTable } from '#protocol/synced-tables.ts'
import { putPosition, type Position } from './positions.ts'
import { SetAsideRow, type UnreadableRow } from './set-aside.ts'
import { renumberTalk } from './renumber-talk.ts'
import { isReplaced } from './stored-version.ts'

export type SyncCollection = Collection<SyncDbInterface, 'uuid' | 'remoteId'>

/** The way on which the server's versions came: pushes overtake each other, downloads come in order. */
type Road = 'download' | 'push'

interface Arrived {
  table: string
  rows: readonly RowValues[]
  road: Road
  /** Stored with the rows, or not at all. */
  position?: Position
  /** What this version of the app can't read. */
  unreadable?: readonly UnreadableRow[]
}

/** Joins versions from the server with the stored rows, and answers with the local ids of those that were written. */
export const mergeRows = defineProcedure('mergeRows', (tx, arrived: Arrived): number[] => {
  const { table, rows, road, position, unreadable = [] } = arrived
  const collection = collectionNamed(table) as unknown as SyncCollection
  const stored = new StoredRows(tx, collection, rows)
  const written = rows.flatMap((values) => {
    const known = stored.find(values)
    stored.release(values, known)
    return known ? mergeRow(tx, createRow(collection, values), known, road) : stored.add(values)
  })
  for (const row of unreadable) tx.put(SetAsideRow.of({ ...row, table }))
  if (position) putPosition(tx, position)
  return written
})

function mergeRow(tx: Transaction, arrived: SyncDbInterface, known: SyncDbInterface, road: Road): number | [] {
  const { name } = arrived.getSchema()
  if (known.isStandIn) return replace(tx, known, arrived)
  if (isSyncTable(name) && !isInStep(known)) {
    // Others have deleted what they shared, not what was written here in private.
    const isKept = known.isPrivate && arrived.isDelete
    if (!isKept && isNews(known, arrived)) return join(tx, known, arrived)
  } else if (isReplaced(known, arrived)) return replace(tx, known, arrived)
  // The server may have lost the later version. If that has only overtaken this one, sending it again is harmless.
  else if (isSyncTable(name) && road === 'download' && isLater(known, arrived)) known.isSync = false
  takeIds(tx, known, arrived)
  return []
}

/** What waits for its upload and what others wrote meanwhile become one version, which goes up by itself. */
export function join(tx: Transaction, known: SyncDbInterface, arrived: SyncDbInterface) {
  const joined = joinVersions(known, arrived)
  return joined === arrived ? replace(tx, known, arrived) : takeIds(tx, joined, arrived)
}

/** The server's version takes over the row and whatever exists only on this phone. */
export function replace(tx: Transaction, known: SyncDbInterface, arrived: SyncDbInterface) {
  arrived.uuid ||= known.uuid
  renumberTalk(tx, known, arrived.remoteId)
  const { stored: version } = memoryOf(arrived)
  arrived.copyItem(known)
  if (!arrived.isSync) arrived.agreed = writeAgreed(arrived.getSchema(), [version!])
  return tx.put(arrived)
}

export function takeIds(tx: Transaction, known: SyncDbInterface, arrived: SyncDbInterface) {
  renumberTalk(tx, known, arrived.remoteId ?? known.remoteId)
  known.remoteId = arrived.remoteId ?? known.remoteId
  known.calendarId = arrived.calendarId || known.calendarId
  return tx.put(known)
}

/** The server has lost the row, and gets it back as a new one. */
export function offerAnew(tx: Transaction, lost: SyncDbInterface) {
  renumberTalk(tx, lost)
  tx.put(Object.assign(lost, { remoteId: undefined, isSync: false }))
}

/** The stored rows that may be among the arrived ones, looked up together. */
class StoredRows {
  private tx: Transaction
  private collection: SyncCollection
  private key: string[]
  private hasOneKey: boolean
  private byId: Map<unknown, SyncDbInterface[]>
  private byKey = new Map<string, SyncDbInterface>()
  /** Local ids of the rows that this call has added. */
  private added = new Map<string, number>()

  constructor(tx: Transaction, collection: SyncCollection, rows: readonly RowValues[]) {
    this.tx = tx
    this.collection = collection
    this.key = collection.unique.find((key) => key.includes('uuid')) ?? ['uuid']
    this.hasOneKey = collection.unique.every((key) => key === this.key)
    const all = (name: string) => rows.flatMap((values) => (collection.valueIn(values, name) as number | null) ?? [])
    const withIds = tx.find(collection.where(({ remoteId }) => remoteId.isIn(all('remoteId'))))
    this.byId = Map.groupBy(withIds, ({ remoteId }) => remoteId)
    for (const row of tx.find(collection.where(({ uuid }) => uuid.isIn(all('uuid')))))
      this.byKey.set(this.key.map((name) => row[name as 'uuid']).join(), row)
  }

  /** Local ids are never compared: those that travel belong to another phone. */
  find(values: RowValues) {
    const key = this.keyIn(values)
    const added = this.added.get(key)
    if (added) return this.tx.get(this.collection, added)
    return this.byKey.get(key) ?? this.findById(values)
  }

  /** A tag may come with another uuid, a new row without one. */
  private findById(values: RowValues) {
    const [id, uuid, name] = ['remoteId', 'uuid', 'name'].map((column) => this.collection.valueIn(values, column))
    return this.byId.get(id)?.find((known) => !uuid || (known instanceof DbTags && known.name === name))
  }

  /** Other rows had the id: the server was set back to an earlier copy. It gets them back, as new ones. */
  release(values: RowValues, known?: SyncDbInterface) {
    const id = this.collection.valueIn(values, 'remoteId')
    for (const { localId } of this.byId.get(id) ?? []) {
      const lost = localId === known?.localId ? undefined : this.tx.get(this.collection, localId)
      // It may have come back with another one just now.
      if (lost?.remoteId === id) offerAnew(this.tx, lost!)
    }
  }

  /** Thousands of rows come this way, so nothing is looked up where no other key could be taken. */
  add(values: RowValues): number {
    const isQuick = this.hasOneKey && this.collection.valueIn(values, 'uuid')
    const localId = isQuick ? this.tx.add(this.collection, values) : this.addCarefully(values)
    this.added.set(this.keyIn(values), localId)
    return localId
  }

  private addCarefully(arrived: RowValues) {
    const { name, fields } = this.collection
    const values = Object.fromEntries(fields.map((column, index) => [column.name, arrived[index + 1]!]))
    values.uuid ||= generateUniqueId2()
    return this.tx.write({ collection: name, localId: 0, isNew: true, values, bases: {} })
  }

  /** A new row may come without a uuid; then only the server's id tells it from others. */
  private keyIn = (values: RowValues) =>
    this.collection.valueIn(values, 'uuid')
      ? this.key.map((name) => this.collection.valueIn(values, name)).join()
      : `id ${this.collection.valueIn(values, 'remoteId')}`
}
