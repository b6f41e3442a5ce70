import type { SAHPoolUtil } from '@sqlite.org/sqlite-wasm'

/** The pool puts these bytes before each file: its name, then what kind of file it is. */
export const headerSize = 4096
const nameSize = 512
const isDatabase = 0x100

/**
 * The pool empties a file whose name is damaged, with all records in it. Not here: where no other file has the name,
 * it was this one's. The pool that `look` finds then comes back paused, and must go through its files again.
 */
export async function keepNameless(name: string, look: () => Promise<SAHPoolUtil>): Promise<SAHPoolUtil> {
  const nameless: FileSystemSyncAccessHandle[] = []
  const calls = FileSystemSyncAccessHandle.prototype
  const { truncate } = calls
  calls.truncate = function (size) {
    if (this.getSize() > headerSize) nameless.push(this)
    else truncate.call(this, size)
  }
  const pool = await look().finally(() => (calls.truncate = truncate))
  const [file] = nameless
  if (!file) return pool
  if (pool.getFileNames().every(isLog)) writeName(file, name)
  return pool.pauseVfs()
}

const isLog = (path: string) => path.endsWith('-wal')

function writeName(file: FileSystemSyncAccessHandle, name: string) {
  const header = new Uint8Array(headerSize)
  new TextEncoder().encodeInto(name, header)
  new DataView(header.buffer).setUint32(nameSize, isDatabase)
  file.write(header, { at: 0 })
  file.flush()
}
