import { debugLog, setThreadName } from '#app/base/log.ts'
import { Database } from './database.ts'
import { askForFile, lockFile } from './file-lock.ts'
import { DatabaseHost } from './host.ts'
import type { Port } from './protocol.ts'
import { openWasmEngine, sqliteReady } from './wasm-engine.ts'

/** What the database worker tells the page that started it. */
export type FileState =
  /** The file can be used. */
  | { state: 'open' }
  /** Another page of this browser has the file. */
  | { state: 'elsewhere' }
  /** Another page took the file over. This worker has ended, as after a failure. */
  | { state: 'taken' }
  | { state: 'failed'; error: string }

export type ToWorker = { connect: MessagePort } | { takeOver: true }

const directory = 'Nimbra/prod_Data'
const file = 'records'

const tell = (state: FileState) => self.postMessage(state)

/**
 * The whole life of the database worker. Ports may come before the file is open: their questions wait.
 * `loadSchema` imports every file that defines a collection or a procedure.
 */
export function serveDatabase(loadSchema: () => Promise<unknown>) {
  setThreadName('database')
  const opening = openHost(loadSchema)
  self.onmessage = async ({ data }: MessageEvent<ToWorker>) => {
    if ('takeOver' in data) askForFile()
    else (await opening)?.connect(data.connect as unknown as Port)
  }
}

async function openHost(loadSchema: () => Promise<unknown>) {
  const sqlite = sqliteReady()
  const schema = loadSchema()
  try {
    await lockFile(() => tell({ state: 'elsewhere' }), giveUpFile)
    const engine = await openWasmEngine(sqlite, directory, file)
    await schema
    const host = new DatabaseHost(new Database(engine))
    closeFile = () => host.close()
    tell({ state: 'open' })
    return host
  } catch (error) {
    debugLog('The database could not be opened', { error, tag: 'store' })
    tell({ state: 'failed', error: error instanceof Error ? error.message : String(error) })
    self.close()
    return undefined
  }
}

let closeFile = () => {}

function giveUpFile() {
  closeFile()
  tell({ state: 'taken' })
  self.close()
}
