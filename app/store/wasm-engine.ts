import sqlite3InitModule, {
  type Database,
  type PreparedStatement,
  type SAHPoolUtil,
  type Sqlite3Static,
} from '@sqlite.org/sqlite-wasm'
import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { Engine, type SqlValue, type Statement } from './engine.ts'

/** Started before the schema is loaded: the file's first answer waits for it. */
export const sqliteReady = () => sqlite3InitModule()

/** A file in the origin's private file system; only one thread of one page can have it open. */
export async function openWasmEngine(sqlite: ReturnType<typeof sqliteReady>, directory: string, file: string) {
  const pool = await openPool(await sqlite, directory)
  return new WasmEngine(new pool.OpfsSAHPoolDb(`/${file}`))
}

const openingOptions = {
  initialCapacity: 4,
  // Without this a failed opening deletes all records.
  preserveOnInitFailure: true,
  forceReinitIfPreviouslyFailed: true,
}

const patience = 20

/** The files of a page that has just ended may stay locked for a moment. */
async function openPool(sqlite: Sqlite3Static, directory: string, attempt = 1): Promise<SAHPoolUtil> {
  try {
    return await sqlite.installOpfsSAHPoolVfs({ directory, ...openingOptions })
  } catch (error) {
    if (attempt === patience) throw error
    await clock.sleep(100)
    return openPool(sqlite, directory, attempt + 1)
  }
}

/** After so long without a write, nobody is likely to wait for one. */
const stillness = 1000

class WasmEngine extends Engine {
  private database: Database
  private cancelEmptying: Cancel = () => {}

  constructor(database: Database) {
    super()
    this.database = database
    database.exec('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL')
    database.exec('PRAGMA temp_store = MEMORY; PRAGMA cache_size = -32000')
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
