import { createStore, keys } from 'idb-keyval'

const pageSize = 8192
/** The folder puts a header of its own before each file. */
const start = 4096

const textOf = (bytes: Uint8Array) => new TextDecoder().decode(bytes)

async function findFile() {
  let folder = await navigator.storage.getDirectory()
  for (const name of ['Nimbra', 'prod_Data', '.opaque']) folder = await folder.getDirectoryHandle(name)
  for await (const handle of folder.values()) {
    const file = handle as FileSystemFileHandle
    const bytes = new Uint8Array(await (await file.getFile()).arrayBuffer())
    if (textOf(bytes.subarray(0, 9)) === '/records\0') return { file, bytes }
  }
  throw new Error('There are no records')
}

const placesOf = (bytes: Uint8Array, text: string) =>
  Array.from({ length: (bytes.length - start) / pageSize }, (_, page) => start + page * pageSize).filter((place) =>
    textOf(bytes.subarray(place, place + pageSize)).includes(text),
  )

/** Whether the text has left the log, and the schema has its copy. */
export async function isAtRest(text: string) {
  const { bytes } = await findFile()
  return placesOf(bytes, text).length > 0 && (await keys(createStore('database-schema', 'pages'))).length > 0
}

/** Overwrites the pages that hold the text; the first page holds "SQLite format". */
export async function damage(text: string) {
  const { file, bytes } = await findFile()
  await overwrite(file, placesOf(bytes, text), pageSize)
}

export const damageName = async () => overwrite((await findFile()).file, [0], start)

async function overwrite(file: FileSystemFileHandle, places: number[], length: number) {
  const stream = await openToWrite(file)
  for (const position of places) await stream.write({ type: 'write', position, data: new Uint8Array(length) })
  await stream.close()
}

/** A page that has just been left may still hold it. */
async function openToWrite(file: FileSystemFileHandle): Promise<FileSystemWritableFileStream> {
  try {
    return await file.createWritable({ keepExistingData: true })
  } catch (error) {
    if ((error as Error).name !== 'NoModificationAllowedError') throw error
    await new Promise(requestAnimationFrame)
    return openToWrite(file)
  }
}
