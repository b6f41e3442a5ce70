import { debugLog } from '#app/base/log.ts'
import { allCollections, collectionNamed } from './collection.ts'
import type { Engine, SqlValue } from './engine.ts'
import { NotYet, procedureNamed } from './procedure.ts'
import type { Commit, CommittedChange } from './protocol.ts'
import type { QueryData, Selection } from './query.ts'
import './save-procedures.ts'
import { RowTables } from './row-tables.ts'
import type { RowValues } from './row-values.ts'
import type { Schema } from './schema.ts'
import { QuerySql, rareElement } from './sql.ts'
import { markDamaged, openTables, readNote, writeNote } from './tables.ts'
import { Transaction } from './transaction.ts'

/** Commits of more rows than this tell only their ids. */
const fewRows = 32

/** The one file and everything that happens to it; it lives in the database worker. */
export class Database {
  readonly rows: RowTables
  private engine: Engine
  private nextId: number
  /** As the file has it. Ids that were only handed out cost no write: no stored row has them. */
  private notedId: number

  /** What a new version of the app derives from stored rows may need code that isn't loaded yet. */
  static async open(engine: Engine): Promise<Database> {
    try {
      return new Database(engine)
    } catch (error) {
      if (!(error instanceof NotYet)) throw error
      await error.ready
      return Database.open(engine)
    }
  }

  constructor(engine: Engine) {
    this.engine = engine
    this.rows = new RowTables(engine)
    openTables(engine, [...allCollections().values()])
    this.nextId = this.notedId = (readNote(engine, 'nextId') as number | undefined) ?? 1
  }

  read(query: QueryData, selection: Selection): SqlValue[][] {
    const sql = new QuerySql(collectionNamed(query.collection), this.countOwners)
    const { text, values } = sql.select(query, selection)
    return this.engine.all(text, values)
  }

  row(schema: Schema, localId: number): RowValues | undefined {
    return this.rows.get(schema, localId)
  }

  /** Of the file, in bytes. */
  get size() {
    const [[pages], [bytes]] = ['PRAGMA page_count', 'PRAGMA page_size'].map((text) => this.engine.all(text)[0]!) as [SqlValue[], SqlValue[]]
    return Number(pages) * Number(bytes)
  }

  /** Local ids are small numbers that never come twice, not even in different collections. */
  takeIds(count: number) {
    this.nextId += count
    return this.nextId - count
  }

  run(procedure: string, args: unknown, origin: string) {
    const transaction = new Transaction(this)
    const result = this.engine.transact(() => {
      const result = procedureNamed(procedure)(transaction, args)
      if (this.nextId !== this.notedId) writeNote(this.engine, 'nextId', this.nextId)
      return result
    })
    this.notedId = this.nextId
    return { result, changes: this.changes(transaction, origin) }
  }

  /** The next start looks for what can be saved. */
  markDamaged() {
    try {
      markDamaged(this.engine)
    } catch (error) {
      debugLog('The damage is not noted', { error, tag: 'store' })
    }
  }

  close() {
    this.engine.close()
  }

  private changes({ wrote }: Transaction, origin: string): Commit['changes'] {
    const isSmall = [...wrote.values()].reduce((sum, rows) => sum + rows.size, 0) <= fewRows
    return [...wrote].map(([collection, rows]): CommittedChange => {
      const ids = (kind: string) => [...rows].filter(([, wrote]) => wrote === kind).map(([id]) => id)
      const change = { collection, origin, put: ids('put'), removed: ids('removed') }
      if (!isSmall) return change
      return { ...change, rows: change.put.map((id) => this.row(collectionNamed(collection), id)!) }
    })
  }

  private countOwners = (table: string, test: string, values: SqlValue[]) => {
    const some = `SELECT 1 FROM ${table} WHERE ${test} LIMIT ${rareElement}`
    return Number(this.engine.all(`SELECT count(*) FROM (${some})`, values)[0]![0])
  }
}
