import { createStore, get, set } from 'idb-keyval'
import { debugLog } from '#app/base/log.ts'
import type { Engine } from './engine.ts'
import { headerSize } from './nameless-file.ts'
import { whenFree, type Pool } from './pool.ts'
import { damaged } from './tables.ts'

type StoredPage = readonly [number: number, content: Uint8Array<ArrayBuffer>]

/**
 * A few pages of the file say where each table begins. Were one of them damaged, none of the records could be found:
 * so these pages lie in another place, too.
 */
const copies = createStore('database-schema', 'pages')

export async function copySchema(engine: Engine, name: string) {
  try {
    await set(name, engine.all(schemaPages), copies)
  } catch (error) {
    debugLog('There is no new copy of the schema', { error, tag: 'store' })
  }
}

const schemaPages = `
  SELECT pgno, data FROM sqlite_dbpage
  WHERE pgno IN (SELECT pageno FROM dbstat WHERE name = 'sqlite_schema')`

/** Puts the copy in the place of what can't be read. */
export async function restoreSchema(pool: Pool, name: string) {
  const pages = await get<StoredPage[]>(name, copies)
  if (pages) await pool.lend(() => writePages(pool.directory, name, pages))
}

async function writePages(directory: string, name: string, pages: StoredPage[]) {
  const file = await findFile(directory, name)
  for (const [number, content] of pages) {
    const page = number === 1 ? markOutdated(content) : content
    file.write(page, { at: headerSize + (number - 1) * page.length })
  }
  file.flush()
  file.close()
}

/** The header's counts are those of the day of the copy: SQLite must find out the size, and nothing may be written. */
function markOutdated(firstPage: Uint8Array<ArrayBuffer>) {
  const copy = firstPage.slice()
  const header = new DataView(copy.buffer)
  header.setInt32(headerFields.version, damaged)
  header.setUint32(headerFields.sizeIsValidFor, ~header.getUint32(headerFields.changes))
  return copy
}

const headerFields = { changes: 24, version: 60, sizeIsValidFor: 92 }

/** The pool's files have names of their own; the one that SQLite gave stands at the beginning of each. */
async function findFile(directory: string, name: string) {
  let folder = await navigator.storage.getDirectory()
  for (const part of [...directory.split('/'), '.opaque']) folder = await folder.getDirectoryHandle(part)
  for await (const handle of folder.values()) {
    const file = await whenFree(() => (handle as FileSystemFileHandle).createSyncAccessHandle())
    if (nameIn(file) === `/${name}`) return file
    file.close()
  }
  throw new Error(`There is no file ${name}`)
}

const nameLength = 512

function nameIn(file: FileSystemSyncAccessHandle) {
  const bytes = new Uint8Array(nameLength)
  file.read(bytes, { at: 0 })
  return new TextDecoder().decode(bytes.subarray(0, bytes.indexOf(0)))
}
