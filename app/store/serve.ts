import { clock } from '#app/base/clock.ts'
import { debugLog, setThreadName } from '#app/base/log.ts'
import { explainQuota } from '#app/base/storage-error.ts'
import { askForFile, lockFile } from './file-lock.ts'
import { watchFolder } from './folder-watch.ts'
import { DatabaseHost } from './host.ts'
import { openPool, sqliteReady } from './pool.ts'
import type { Port } from './protocol.ts'
import { openRecords, type OpenRecords } from './record-file.ts'
import { copySchema } from './schema-copy.ts'

/** What the database worker tells the page that started it. */
export type FileState =
  /** The file can be used. */
  | { state: 'open' }
  /** Another page of this browser has the file. */
  | { state: 'elsewhere' }
  | { state: 'failed'; error: string }
  | { state: FileNews }

export type FileNews =
  /** Another page took the file over. This worker has ended, as after a failure. */
  | 'taken'
  /** The file was damaged. What could be read of it is here, the rest comes from the server. */
  | 'rescued'
  /** A part of the file can't be read; opening it again saves the rest. */
  | 'damaged'
  /** The browser's data were cleared: nothing is stored until the app is opened again. */
  | 'cleared'

export type ToWorker = { connect: MessagePort } | { takeOver: true }

const directory = 'Nimbra/prod_Data'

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
    const pool = await openPool(sqlite, directory)
    const records = await openRecords(pool, schema)
    const host = new DatabaseHost(records.database, () => tell({ state: 'damaged' }))
    closeFile = guard(host, records)
    tell({ state: 'open' })
    if (records.isRescued) tell({ state: 'rescued' })
    return host
  } catch (error) {
    debugLog('The database could not be opened', { error, tag: 'store' })
    const cause = explainQuota(error)
    tell({ state: 'failed', error: cause instanceof Error ? cause.message : String(cause) })
    self.close()
    return undefined
  }
}

let closeFile = () => {}

/** Keeps the file from harm, and answers what closes it. */
function guard(host: DatabaseHost, { engine, name }: OpenRecords) {
  const cancelCopy = clock.after(1000, () => copySchema(engine, name))
  const cancelWatch = watchFolder(directory, () => {
    host.stopWriting('浏览器里的数据被清除了，新写的内容存不下来。请重新打开应用。')
    tell({ state: 'cleared' })
  })
  return () => {
    cancelCopy()
    cancelWatch()
    host.close()
  }
}

function giveUpFile() {
  closeFile()
  tell({ state: 'taken' })
  self.close()
}
