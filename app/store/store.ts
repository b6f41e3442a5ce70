/*
 * Turns one thread's reads, saves and watches into messages over a port, and turns commits that
 * arrive there into updates of the row objects this thread holds. Whole rows, whether read, saved
 * or refreshed, meet in the `LiveRows` of their collection. `open` reserves local ids over the
 * same channel, and `save` takes from them. A commit refreshes live rows and keepers before its
 * watchers are woken.
 */
import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { allCollections, collectionNamed, collectionOf } from './collection.ts'
import type { SqlValue } from './engine.ts'
import { LiveRows } from './live-rows.ts'
import { LocalIds } from './local-ids.ts'
import type { Change, Commit, CommittedChange, Port } from './protocol.ts'
import type { QueryData, Selection } from './query.ts'
import { Requests } from './requests.ts'
import { memoryOf, type Row, type SaveOptions } from './row.ts'
import { seenSince, valuesOf, writeOf, type RowValues } from './row-values.ts'
import type { Schema } from './schema.ts'

type Silent = Pick<SaveOptions, 'silent'>
type Hear = (change: Change) => unknown

/** Keeps every row of a collection in memory. */
interface RowKeeper {
  put(row: Row): void
  remove(localId: number): void
}

/**
 * The ids travel as one JSON text, so [3, 8] is the single value "[3,8]" however long the list is.
 */
const byIds = ({ name }: Schema, localIds: readonly number[]): QueryData => ({
  collection: name,
  where: [{ column: 'localId', test: 'isIn', value: JSON.stringify(localIds) }],
  sort: [],
})

/** One thread's end of the database: its live objects, its watches and its questions. */
export class Store {
  private port: Port
  private requests: Requests
  private ids: LocalIds
  private live = new Map<string, LiveRows>()
  private keepers = new Map<string, RowKeeper>()
  private watchers = new Map<string, Set<Hear>>()
  /**
   * Holds the latest save of each object, for the next one to wait on. The keys are weak, so an
   * entry doesn't keep its row in memory.
   */
  private saving = new WeakMap<Row, Promise<unknown>>()

  constructor(port: Port, threadName: string) {
    this.port = port
    this.requests = new Requests(port, (commit) => this.apply(commit))
    this.ids = new LocalIds(this.requests)
    port.postMessage({ hello: threadName })
  }

  async open() {
    await this.ids.reserve()
  }

  /** A way to the same database for another thread, to be transferred to it. */
  connect(): MessagePort {
    // The port stands in the transfer list too, since a message port can be posted only by
    // transferring it.
    const { port1, port2 } = new MessageChannel()
    this.port.postMessage({ connect: port1 }, [port1])
    return port2
  }

  read(read: QueryData, selection: Selection): Promise<SqlValue[][]> {
    return this.requests.send({ read, selection }, (rows: SqlValue[][]) => rows)
  }

  findRows<T extends Row>(schema: Schema<T>, query: QueryData): Promise<T[]> {
    return this.requests.send({ read: query, selection: { rows: true } }, (rows: RowValues[]) =>
      rows.map((values) => this.liveRows(schema.name).receive(values) as T),
    )
  }

  async getMany<T extends Row>(schema: Schema<T>, localIds: readonly number[]): Promise<(T | undefined)[]> {
    // The answer follows the order of `localIds`, not that of the database. For [7, 3, 7] with
    // only 7 stored it is the row, undefined, and the same row again.
    const rows = new Map((await this.findRows(schema, byIds(schema, localIds))).map((row) => [row.localId, row]))
    return localIds.map((localId) => rows.get(localId))
  }

  run(run: string, args: unknown, { silent = false }: Silent): Promise<unknown> {
    return this.requests.send({ run, args, silent }, (result) => result)
  }

  async remove(collection: string, localIds: readonly number[], options: Silent) {
    await this.run('removeRows', { collection, localIds }, options)
  }

  /** Saves of one object wait for each other; all rows of one call are stored, or none. */
  async save(given: readonly Row[], options: SaveOptions): Promise<number[]> {
    const rows = [...given, ...(options.besides ?? []), ...(options.drafts ?? [])]
    // A local id of 0 counts as none, and the object gets its id before anything is sent.
    for (const row of rows) row.localId ||= this.ids.take()
    // Nothing is awaited between this lookup and the `set` below, so a second save of the same
    // object finds this promise and queues behind it.
    const earlier = rows.flatMap((row) => this.saving.get(row) ?? [])
    const saved = this.saveAfter(earlier, rows, options)
    for (const row of rows) this.saving.set(row, saved)
    return saved
  }

  watch(collection: string, hear: Hear): Cancel {
    const hearers = this.watchers.get(collection) ?? new Set()
    this.watchers.set(collection, hearers.add(hear))
    // The set holds a function once. If it is passed twice, it hears each change once, and the
    // first cancel ends both watches.
    return () => hearers.delete(hear)
  }

  /** From now on the keeper gets every row of the collection; the promise ends when it has those of today. */
  async keep(collection: string, keeper: RowKeeper) {
    // Registered before the read is sent, so that commits arriving meanwhile reach the keeper too;
    // it must therefore bear getting a row twice. A later keeper of the same collection replaces
    // this one.
    this.keepers.set(collection, keeper)
    const read = { collection, where: [], sort: [] }
    await this.requests.send({ read, selection: { rows: true } }, (rows: RowValues[]) => {
      for (const values of rows) keeper.put(this.liveRows(collection).receive(values))
    })
  }

  close(reason = 'The database is closed') {
    this.requests.close(reason)
  }

  private async saveAfter(earlier: Promise<unknown>[], rows: readonly Row[], options: SaveOptions) {
    // Waits for earlier saves to end either way: a failed one doesn't fail this one.
    if (earlier.length) await Promise.allSettled(earlier)
    const rules = await Promise.all(rows.map((row) => row.prepareSave(options)))
    // The values are taken once, after the wait, and a second attempt sends the same ones. Later
    // edits of the objects are left to a later save.
    const values = rows.map((row) => valuesOf(collectionOf(row), row, options.only))
    const writes = () => rows.map((row, index) => writeOf(collectionOf(row), row, values[index]!, rules[index]!))
    // Writes and bases are built anew for each attempt, because what is remembered as stored can
    // change between the two.
    const send = () => {
      const bases = rows.map((row) => memoryOf(row).stored)
      return this.requests.send({ run: 'saveRows', args: writes(), silent: options.silent ?? false }, (ids: number[]) => {
        // The ids come back in the order of `rows`. A row whose rules say `isGone` is not settled,
        // so it isn't added to the live rows.
        rows.forEach((row, index) => rules[index]!.isGone || this.settle(row, ids[index]!, values[index]!, bases[index]))
        return ids
      })
    }
    // Tries once more if a row was taken out of the file meanwhile. The second attempt has no
    // catch, so its failure reaches the caller.
    return send().catch((error: Error) => {
      if (error.name !== 'RowIsGone') throw error
      return send()
    })
  }

  /**
   * The database may answer with another id: a new row sent as 12 whose unique key is held by
   * stored row 5 comes back as 5. The keeper then drops 12, and the object goes on as 5. `base` is
   * what was stored when the save was sent, as a commit may have changed the memory since.
   */
  private settle(row: Row, localId: number, sent: RowValues, base?: RowValues) {
    const schema = collectionOf(row)
    const { name } = schema
    if (row.localId !== localId) this.keepers.get(name)?.remove(row.localId)
    row.localId = localId
    const [, ...fields] = seenSince(schema, memoryOf(row).stored, { sent, base })
    memoryOf(row).stored = [localId, ...fields]
    this.liveRows(name).add(row)
  }

  /** Objects and mirrors first, watchers afterwards, so that they find everything in place. */
  private async apply({ changes, silent }: Commit) {
    // Silent commits refresh the objects as well; only the waking of watchers is skipped.
    await Promise.all(changes.flatMap((change) => this.refresh(change) ?? []))
    if (!silent) for (const change of changes) this.wake(change)
  }

  /**
   * Removals and rows that came with the commit are handled at once, and nothing is left to wait
   * for. When only ids came, those held here are read again, and the promise lasts until they are
   * in place.
   */
  private refresh({ collection, put, removed, rows }: CommittedChange): Promise<unknown> | undefined {
    // Other threads may know collections of which this one can't hold rows.
    if (!allCollections().has(collection)) return
    const live = this.liveRows(collection)
    const keeper = this.keepers.get(collection)
    for (const localId of removed) {
      live.forget(localId)
      keeper?.remove(localId)
    }
    // With a keeper every row counts as held; otherwise only those with a live object do, and the
    // others are not read.
    const isHeld = (localId: unknown) => keeper || live.get(localId as number)
    const take = (rows: RowValues[]) => {
      for (const row of rows.map((values) => live.receive(values))) keeper?.put(row)
    }
    if (rows) return void take(rows.filter(([localId]) => isHeld(localId)))
    const held = put.filter(isHeld)
    const schema = collectionNamed(collection)
    return held.length ? this.requests.send({ read: byIds(schema, held), selection: { rows: true } }, take) : undefined
  }

  private wake(change: Change) {
    // Goes through a copy, so watchers that are added or cancelled during the round don't change
    // who hears this change.
    for (const hear of [...(this.watchers.get(change.collection) ?? [])]) {
      try {
        hear(change)
      } catch (error) {
        debugLog('A watcher failed', { error, tag: 'store' })
      }
    }
  }

  private liveRows(collection: string) {
    const known = this.live.get(collection)
    if (known) return known
    const live = new LiveRows(collectionNamed(collection))
    this.live.set(collection, live)
    return live
  }
}
