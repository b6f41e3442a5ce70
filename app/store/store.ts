import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { collectionNamed, collectionOf } from './collection.ts'
import type { SqlValue } from './engine.ts'
import { LiveRows } from './live-rows.ts'
import type { Change, Commit, CommittedChange, FromDatabase, Port, Request } from './protocol.ts'
import type { QueryData, Selection } from './query.ts'
import { memoryOf, type Row, type SaveOptions } from './row.ts'
import { valuesOf, writeOf, type RowValues } from './row-values.ts'
import type { Schema } from './schema.ts'

type Silent = Pick<SaveOptions, 'silent'>
type Hear = (change: Change) => unknown

/** Keeps every row of a collection in memory. */
export interface RowKeeper {
  put(row: Row): void
  remove(localId: number): void
}

type WithoutId<T> = T extends unknown ? Omit<T, 'id'> : never

interface Waiting {
  /** Runs the moment the answer is here, before any later message is heard. */
  receive(result: never): unknown
  resolve(result: unknown): void
  reject(error: Error): void
}

const idsAhead = 256

const byIds = ({ name }: Schema, localIds: readonly number[]): QueryData => ({
  collection: name,
  where: [{ column: 'localId', test: 'isIn', value: JSON.stringify(localIds) }],
  sort: [],
})

/** One thread's end of the database: its live objects, its watches and its questions. */
export class Store {
  private port: Port
  private waiting = new Map<number, Waiting>()
  private lastRequest = 0
  private closedFor?: string
  private live = new Map<string, LiveRows>()
  private keepers = new Map<string, RowKeeper>()
  private watchers = new Map<string, Set<Hear>>()
  private saving = new WeakMap<Row, Promise<unknown>>()
  private ids = { next: 0, end: 0, isAsking: false }

  constructor(port: Port, threadName: string) {
    this.port = port
    port.onmessage = ({ data }) => this.hear(data as FromDatabase)
    port.postMessage({ hello: threadName })
  }

  async open() {
    await this.reserveIds()
  }

  /** A way to the same database for another thread, to be transferred to it. */
  connect(): MessagePort {
    const { port1, port2 } = new MessageChannel()
    this.port.postMessage({ connect: port1 }, [port1])
    return port2
  }

  read(read: QueryData, selection: Selection): Promise<SqlValue[][]> {
    return this.request({ read, selection }, (rows: SqlValue[][]) => rows)
  }

  findRows<T extends Row>(schema: Schema<T>, query: QueryData): Promise<T[]> {
    return this.request({ read: query, selection: { rows: true } }, (rows: RowValues[]) =>
      rows.map((values) => this.liveRows(schema.name).receive(values) as T),
    )
  }

  async getMany<T extends Row>(schema: Schema<T>, localIds: readonly number[]): Promise<(T | undefined)[]> {
    const rows = new Map((await this.findRows(schema, byIds(schema, localIds))).map((row) => [row.localId, row]))
    return localIds.map((localId) => rows.get(localId))
  }

  run(run: string, args: unknown, { silent = false }: Silent): Promise<unknown> {
    return this.request({ run, args, silent }, (result) => result)
  }

  async remove(collection: string, localIds: readonly number[], options: Silent) {
    await this.run('removeRows', { collection, localIds }, options)
  }

  /** Saves of one object wait for each other; all rows of one call are stored, or none. */
  async save(rows: readonly Row[], options: SaveOptions): Promise<number[]> {
    for (const row of rows) row.localId ||= this.takeId()
    const earlier = rows.flatMap((row) => this.saving.get(row) ?? [])
    const saved = this.saveAfter(earlier, rows, options)
    for (const row of rows) this.saving.set(row, saved)
    return saved
  }

  watch(collection: string, hear: Hear): Cancel {
    const hearers = this.watchers.get(collection) ?? new Set()
    this.watchers.set(collection, hearers.add(hear))
    return () => hearers.delete(hear)
  }

  /** From now on the keeper gets every row of the collection; the promise ends when it has those of today. */
  async keep(collection: string, keeper: RowKeeper) {
    this.keepers.set(collection, keeper)
    const read = { collection, where: [], sort: [] }
    await this.request({ read, selection: { rows: true } }, (rows: RowValues[]) => {
      for (const values of rows) keeper.put(this.liveRows(collection).receive(values))
    })
  }

  /** Whoever waits for an answer, or asks later, gets the reason as an error. */
  close(reason = 'The database is closed') {
    this.closedFor = reason
    this.port.postMessage({ goodbye: true })
    this.port.close()
    for (const { reject } of this.waiting.values()) reject(new Error(reason))
    this.waiting.clear()
  }

  private async saveAfter(earlier: Promise<unknown>[], rows: readonly Row[], options: SaveOptions) {
    if (earlier.length) await Promise.allSettled(earlier)
    const rules = await Promise.all(rows.map((row) => row.prepareSave(options)))
    const values = rows.map((row) => valuesOf(collectionOf(row), row, options.only))
    const writes = () => rows.map((row, index) => writeOf(collectionOf(row), row, values[index]!, rules[index]!))
    const send = () =>
      this.request({ run: 'saveRows', args: writes(), silent: options.silent ?? false }, (ids: number[]) => {
        rows.forEach((row, index) => this.settle(row, ids[index]!, values[index]!))
        return ids
      })
    return send().catch((error: Error) => {
      if (error.name !== 'RowIsGone') throw error
      return send()
    })
  }

  private settle(row: Row, localId: number, [, ...fields]: RowValues) {
    const { name } = collectionOf(row)
    if (row.localId !== localId) this.keepers.get(name)?.remove(row.localId)
    row.localId = localId
    memoryOf(row).stored = [localId, ...fields]
    this.liveRows(name).add(row)
  }

  private request<R, T>(request: WithoutId<Request>, receive: (result: R) => T): Promise<T> {
    if (this.closedFor) return Promise.reject(new Error(this.closedFor))
    return new Promise<T>((resolve, reject) => {
      const id = ++this.lastRequest
      this.waiting.set(id, { receive, resolve: resolve as Waiting['resolve'], reject })
      this.port.postMessage({ ...request, id })
    })
  }

  private hear(message: FromDatabase) {
    if (!('id' in message)) return void this.apply(message.commit)
    const waiting = this.waiting.get(message.id)
    this.waiting.delete(message.id)
    if (!waiting) return
    if ('error' in message) return waiting.reject(Object.assign(new Error(message.error), { name: message.name }))
    const result = waiting.receive(message.result as never)
    if (!message.commit) return waiting.resolve(result)
    this.apply(message.commit).then(() => waiting.resolve(result), waiting.reject)
  }

  /** Objects and mirrors first, watchers afterwards, so that they find everything in place. */
  private async apply({ changes, silent }: Commit) {
    await Promise.all(changes.flatMap((change) => this.refresh(change) ?? []))
    if (!silent) for (const change of changes) this.wake(change)
  }

  private refresh({ collection, put, removed, rows }: CommittedChange): Promise<unknown> | undefined {
    const live = this.liveRows(collection)
    const keeper = this.keepers.get(collection)
    for (const localId of removed) {
      live.forget(localId)
      keeper?.remove(localId)
    }
    const isHeld = (localId: unknown) => keeper || live.get(localId as number)
    const take = (rows: RowValues[]) => {
      for (const row of rows.map((values) => live.receive(values))) keeper?.put(row)
    }
    if (rows) return void take(rows.filter(([localId]) => isHeld(localId)))
    const held = put.filter(isHeld)
    const schema = collectionNamed(collection)
    return held.length ? this.request({ read: byIds(schema, held), selection: { rows: true } }, take) : undefined
  }

  private wake(change: Change) {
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

  private async reserveIds() {
    this.ids.isAsking = true
    const next = await this.request({ reserveIds: idsAhead }, (first: number) => first)
    this.ids = { next, end: next + idsAhead, isAsking: false }
  }

  private takeId() {
    const { ids } = this
    if (ids.end - ids.next < idsAhead / 2 && !ids.isAsking) void this.reserveIds()
    return ids.next < ids.end ? ids.next++ : 0
  }
}
