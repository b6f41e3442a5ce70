import { statfsSync } from 'node:fs'
import { DatabaseSync, type SQLTagStore } from 'node:sqlite'
import { schemaSteps } from './schema.ts'

const mostStatements = 500
const mostCleaned = 4 * 1024 ** 3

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
      // Whoever met a page that can't be read can only take back all: left open, it would hold up everybody. A full disk has ended it.
      const undo = this.depth > 1 ? `ROLLBACK TO ${name}; RELEASE ${name}` : 'ROLLBACK'
      if (this.connection.isTransaction) this.connection.exec(undo)
      // A statement that failed while its rows were being read would fail once more, for whoever needs it next.
      if (Object(error).code === 'ERR_SQLITE_ERROR') this.sql.clear()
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

  /**
   * Older servers left what was deleted readable in unused space. The file is written anew, once, unless that takes
   * minutes or more room than there is; if it fails, the old one stands.
   */
  cleanUnusedSpace() {
    const { isClean } = this.sql.get`SELECT count(*) AS isClean FROM settings WHERE name = 'unused space'`!
    const { bytes } = this.sql.get`SELECT page_count * page_size AS bytes FROM pragma_page_count, pragma_page_size`!
    if (isClean || Number(bytes) > mostCleaned || Number(bytes) * 2 > this.room) return
    this.connection.exec('VACUUM')
    this.emptyJournal()
    this.sql.run`INSERT INTO settings (name, value) VALUES ('unused space', 'clean')`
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
