/*
 * Runs the store's SQL on Node's built-in SQLite: the engine opens one connection and wraps each
 * prepared statement in the shape that `Engine` works with.
 */
import { DatabaseSync, type StatementSync } from 'node:sqlite'
import { Engine, type SqlValue, type Statement } from './engine.ts'

/** The engine of tests and simulated phones; without a path it keeps everything in memory. */
export class NodeEngine extends Engine {
  private connection: DatabaseSync

  constructor(path = ':memory:') {
    super()
    this.connection = new DatabaseSync(path)
    // WAL takes effect only for a file; a database in memory keeps its own journal mode.
    this.connection.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL')
  }

  protected override prepare(sql: string) {
    return new NodeStatement(this.connection.prepare(sql))
  }

  protected override disconnect() {
    this.connection.close()
  }
}

class NodeStatement implements Statement {
  private statement: StatementSync

  constructor(statement: StatementSync) {
    this.statement = statement
    // Rows come as arrays in column order, which the cast in `all` relies on.
    statement.setReturnArrays(true)
  }

  run(values: readonly SqlValue[]) {
    this.statement.run(...values)
  }

  all(values: readonly SqlValue[]) {
    return this.statement.all(...values) as unknown as SqlValue[][]
  }

  finalize() {}
}
