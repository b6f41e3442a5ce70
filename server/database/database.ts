import type { SQLTagStore } from 'node:sqlite'
import { DatabaseSync } from 'node:sqlite'
import { schema } from './schema.ts'

const mostStatements = 500

export class Database {
  /** Runs one statement, its values bound: sql.get`SELECT … ${value}`. */
  readonly sql: SQLTagStore
  private readonly connection: DatabaseSync
  private depth = 0

  /** `path` may be ":memory:". */
  constructor(path: string) {
    this.connection = new DatabaseSync(path)
    this.connection.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON;')
    this.connection.exec(schema)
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

  close() {
    this.connection.close()
  }
}
