import type { Database, PreparedStatement } from '@sqlite.org/sqlite-wasm'
import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { Engine, type SqlValue, type Statement } from './engine.ts'
import { explain } from './faults.ts'
import { lastFileFault } from './file-calls.ts'

const settings = [
  'locking_mode = EXCLUSIVE', // Without it there is no log in this file system.
  'journal_mode = WAL',
  'synchronous = FULL',
  'secure_delete = ON', // Whoever closes his account or deletes a record leaves nothing to read.
  'temp_store = MEMORY',
  'cache_size = -32000',
]

/** Others would read the file at once. */
const settingsOfDamaged = ['locking_mode = EXCLUSIVE', 'cell_size_check = ON']

/** After so long without a write, nobody is likely to wait for one. */
const stillness = 1000

/** The browser's engine. */
export class WasmEngine extends Engine {
  private database: Database
  private cancelEmptying: Cancel = () => {}

  constructor(database: Database, { isDamaged = false } = {}) {
    super()
    this.database = database
    try {
      for (const setting of isDamaged ? settingsOfDamaged : settings) this.run(`PRAGMA ${setting}`)
    } catch (error) {
      this.close()
      throw error
    }
  }

  override transact<T>(work: () => T): T {
    this.cancelEmptying()
    this.cancelEmptying = clock.after(stillness, () => this.emptyLog())
    return super.transact(work)
  }

  /** A full log is emptied within the next commit, and somebody waits a tenth of a second longer for his record. */
  private emptyLog() {
    try {
      this.run('PRAGMA wal_checkpoint(TRUNCATE)')
    } catch (error) {
      debugLog('The log stays until the next write', { error, tag: 'store' })
    }
  }

  protected override explain(error: unknown) {
    return explain(error, lastFileFault())
  }

  protected override prepare(sql: string) {
    return new WasmStatement(this.database.prepare(sql))
  }

  protected override disconnect() {
    this.cancelEmptying()
    this.database.close()
  }
}

class WasmStatement implements Statement {
  private statement: PreparedStatement

  constructor(statement: PreparedStatement) {
    this.statement = statement
  }

  run(values: readonly SqlValue[]) {
    this.all(values)
  }

  all(values: readonly SqlValue[]) {
    const rows: SqlValue[][] = []
    try {
      if (values.length) this.statement.bind(values)
      while (this.statement.step()) rows.push(this.statement.get([]) as SqlValue[])
    } finally {
      this.statement.reset()
    }
    return rows
  }

  finalize() {
    this.statement.finalize()
  }
}
