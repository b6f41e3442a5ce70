import sqlite3InitModule, { type SAHPoolUtil } from '@sqlite.org/sqlite-wasm'
import { clock } from '#app/base/clock.ts'
import { isQuotaError } from '#app/base/storage-error.ts'
import type { Engine } from './engine.ts'
import { demandWholeCalls } from './file-calls.ts'
import { keepNameless } from './nameless-file.ts'
import { skipTrial } from './trial-file.ts'
import { WasmEngine } from './wasm-engine.ts'

/** Started before the schema is loaded: the file's first answer waits for it. */
export function sqliteReady() {
  // Whatever fails is thrown, and needn't be in the log for each row that can't be read.
  Object.assign(globalThis, { sqlite3ApiConfig: { warn() {} } })
  return sqlite3InitModule()
}

/** A folder of the origin's private file system. Only one thread of one page can have it open, with all its files. */
export async function openPool(sqlite: ReturnType<typeof sqliteReady>, directory: string) {
  demandWholeCalls()
  skipTrial()
  const { installOpfsSAHPoolVfs: install } = await sqlite
  const look = () => install({ directory, ...openingOptions })
  const files = await whenFree(() => keepNameless('/records', look))
  if (files.isPaused()) await whenFree(() => files.unpauseVfs())
  return new Pool(files, directory)
}

const openingOptions = {
  initialCapacity: 4,
  // Without this a failed opening deletes all records.
  preserveOnInitFailure: true,
  forceReinitIfPreviouslyFailed: true,
}

const patience = 20

/** A file that was just closed, even by a page that has ended, may stay locked for a moment. */
export async function whenFree<T>(open: () => Promise<T>, attempt = 1): Promise<T> {
  try {
    return await open()
  } catch (error) {
    if (attempt === patience || isQuotaError(error)) throw error
    await clock.sleep(100)
    return whenFree(open, attempt + 1)
  }
}

/** SQLite keeps these beside a file while it writes. */
const companions = ['-wal', '-journal']

export class Pool {
  private files: SAHPoolUtil
  readonly directory: string

  constructor(files: SAHPoolUtil, directory: string) {
    this.files = files
    this.directory = directory
  }

  get names() {
    return this.files.getFileNames().map((path) => path.slice(1))
  }

  /** A new file is made where there is none. */
  open(name: string): Engine {
    return new WasmEngine(new this.files.OpfsSAHPoolDb(`/${name}`))
  }

  /** Never fails itself: what can't be read shows when it is asked for. */
  openDamaged(name: string): Engine {
    return new WasmEngine(new this.files.OpfsSAHPoolDb(`/${name}`), { isDamaged: true })
  }

  remove(name: string) {
    for (const ending of ['', ...companions]) this.files.unlink(`/${name}${ending}`)
  }

  /** The pool has a fixed number of places, which only grows here. */
  async makePlace() {
    await this.files.reserveMinimumCapacity(this.names.length + 1 + companions.length)
  }

  /** Gives the files themselves to `work`: none may be open. */
  async lend<T>(work: () => Promise<T>) {
    this.files.pauseVfs()
    try {
      return await work()
    } finally {
      await whenFree(() => this.files.unpauseVfs())
    }
  }
}
