import { statfsSync } from 'node:fs'
import { DatabaseSync, type SQLTagStore } from 'node:sqlite'
import { schemaSteps } from './schema.ts'

const mostStatements = 500

export class Database {
  /** Runs one statement, its values bound: sql.get`SELECT … ${value}`. */
  readonly sql: SQLTagStore
  private readonly connection: DatabaseSync
  private depth = 0

  /** `path` may be ":memory:". */
  constructor(path: string) {
    this.connection = new DatabaseSync(path, { enableForeignKeyConstraints: false })
    this.connection.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA secure_delete = ON')
    this.renew()
    this.connection.exec('PRAGMA foreign_keys = ON')
    this.sql = this.connection.createTagStore(mostStatements)
  }

  /** All of it is kept, or none; one inside another can fail alone. */
  transaction<T>(work: () => T): T {
    const name = `level${this.depth++}`
    this.connection.exec(`SAVEPOINT ${name}`)
    try {
      const result = work()
      this.connection.exec(`RELEASE ${name}`)
      return result
    } catch (error) {
      this.connection.exec(`ROLLBACK TO ${name}; RELEASE ${name}`)
      throw error
    } finally {
      this.depth--
    }
  }

  get isOpen() {
    return this.connection.isOpen
  }

  /** Bytes that its disk has left. */
  get room() {
    const path = this.connection.location()
    if (!path) return Infinity
    const { bavail, bsize } = statfsSync(path)
    return bavail * bsize
  }

  /** Doesn't wait for the disk: only when the power fails may it be lost. */
  lightly<T>(work: () => T): T {
    this.connection.exec('PRAGMA synchronous = NORMAL')
    try {
      return work()
    } finally {
      this.connection.exec('PRAGMA synchronous = FULL')
    }
  }

  /** What was deleted stays readable in the journal until then. */
  emptyJournal() {
    this.connection.exec('PRAGMA wal_checkpoint(TRUNCATE)')
  }

  /** Brings the tables of an older server up to date. */
  private renew() {
    const { user_version: done } = this.connection.prepare('PRAGMA user_version').get()!
    for (const [index, step] of schemaSteps.entries()) {
      if (index < Number(done)) continue
      this.connection.exec(`BEGIN; ${step}; PRAGMA user_version = ${index + 1}; COMMIT`)
    }
  }

  close() {
    this.connection.close()
  }
}
