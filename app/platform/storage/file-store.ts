import { explainQuota } from '#app/base/storage-error.ts'

/** Where the bytes lie. A write stands whole or not at all, also when the process dies in the middle. */
export interface FileStore {
  read(path: string): Promise<File | undefined>
  write(path: string, content: Blob): Promise<void>
  /** Goes on behind so many bytes. They stay, also when the process dies in the middle. */
  append(path: string, end: number, content: Blob): Promise<void>
  remove(path: string): Promise<void>
}

/** The origin's private file system. Its streams fill a copy, which takes the file's place on closing. */
export const originFiles: FileStore = {
  async read(path) {
    const { folder, name } = split(path)
    const file = await unlessMissing((await openFolder(folder)).getFileHandle(name))
    return file?.getFile()
  },

  async write(path, content) {
    try {
      const { folder, name } = split(path)
      const file = await (await openFolder(folder)).getFileHandle(name, { create: true })
      await content.stream().pipeTo(await file.createWritable())
    } catch (error) {
      throw explainQuota(error)
    }
  },

  async append(path, end, content) {
    const { appendTo } = await import('./append.ts')
    try {
      const { folder, name } = split(path)
      const file = await (await openFolder(folder)).getFileHandle(name, { create: true })
      await appendTo({ file, end, content })
    } catch (error) {
      throw explainQuota(error)
    }
  },

  async remove(path) {
    const { folder, name } = split(path)
    await unlessMissing((await openFolder(folder)).removeEntry(name))
  },
}

export function memoryFiles(): FileStore {
  const files = new Map<string, File>()
  const put = async (path: string, ...parts: Blob[]) =>
    void files.set(path, new File(parts, split(path).name, { type: parts.at(-1)!.type }))
  return {
    read: async (path) => files.get(path),
    write: put,
    append: (path, end, content) => put(path, files.get(path)?.slice(0, end) ?? new Blob(), content),
    remove: async (path) => void files.delete(path),
  }
}

async function openFolder(path: string) {
  let folder = await navigator.storage.getDirectory()
  for (const name of path.split('/')) folder = await folder.getDirectoryHandle(name, { create: true })
  return folder
}

function split(path: string) {
  const end = path.lastIndexOf('/')
  return { folder: path.slice(0, end), name: path.slice(end + 1) }
}

async function unlessMissing<T>(found: Promise<T>) {
  try {
    return await found
  } catch (error) {
    if ((error as Error).name === 'NotFoundError') return undefined
    throw error
  }
}
