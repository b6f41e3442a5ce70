import type { Cancel, Disposable } from '#app/base/lifetime.ts'
import { FileIndex } from './storage/file-index.ts'
import { memoryFiles, originFiles, type FileStore } from './storage/file-store.ts'

/** Ends what it owns when it ends itself, as a controller or a `Lifetime` does. */
export interface Owner {
  own(thing: Cancel | Disposable): unknown
}

interface Change {
  path: string
  /** In bytes; 0 when the file is gone. */
  size: number
}

export const folders = {
  photo: 'Nimbra/Photo',
  video: 'Nimbra/Video',
  cacheThumbnail: 'Nimbra/CacheThumbnail',
  document: 'Nimbra/Document',
} as const

/**
 * The app's files under paths such as "Nimbra/Photo/88-57.jpg", for pages and workers alike.
 * Every thread keeps their names and sizes in memory, so that `has` and `size` answer at once.
 */
export class Files {
  private sizes = new Map<string, number>()
  private readonly index = new FileIndex()
  private store: FileStore
  private readonly threads: BroadcastChannel | undefined

  constructor(store: FileStore, threads?: BroadcastChannel) {
    this.store = store
    this.threads = threads
    threads?.addEventListener('message', ({ data }: MessageEvent<Change>) => this.note(data))
  }

  /** The sync simulation gives all threads of a phone one disk. */
  keepIn(store: FileStore) {
    this.store = store
  }

  /** Learns which files there are; changes that arrive meanwhile are newer. */
  async open() {
    const sizes = Object.entries(await this.index.load())
    for (const [path, size] of sizes) if (!this.sizes.has(path)) this.sizes.set(path, size)
  }

  /** The paths of all files. */
  names = () => [...this.sizes.keys()].filter(this.has)

  has = (path: string) => this.size(path) > 0

  /** In bytes; 0 when there is no such file. */
  size = (path: string) => this.sizes.get(path) ?? 0

  /** What lies in these folders, in bytes. */
  sizeIn(...folders: string[]) {
    const inside = [...this.sizes].filter(([path]) => folders.some((folder) => path.startsWith(`${folder}/`)))
    return inside.reduce((sum, [, size]) => sum + size, 0)
  }

  /** Removes all that lies in the folder. */
  async empty(folder: string) {
    const paths = [...this.sizes].flatMap(([path, size]) => (size && path.startsWith(`${folder}/`) ? path : []))
    for (const path of paths) await this.remove(path)
  }

  read = (path: string) => this.store.read(path)

  /** Keeps the old file when anything goes wrong. An empty one is refused: it would count as missing. */
  async write(path: string, content: Blob | Uint8Array<ArrayBuffer>) {
    const blob = content instanceof Blob ? content : new Blob([content])
    if (blob.size === 0) throw new Error(`"${path}" would be empty`)
    await this.store.write(path, blob)
    await this.noteSize(path, blob.size)
  }

  /** Makes the file longer, however long it is. What it holds already stays when anything goes wrong. */
  async append(path: string, content: Blob) {
    const size = this.size(path)
    await this.store.append(path, size, content)
    await this.noteSize(path, size + content.size)
  }

  async remove(path: string) {
    await this.index.remove(path)
    await this.store.remove(path)
    this.tell({ path, size: 0 })
  }

  /** An address for an image or a player, released with its owner; nothing when there is no such file. */
  async url(path: string, owner: Owner) {
    let url: string | undefined
    let isOwned = true
    owner.own(() => {
      isOwned = false
      if (url) URL.revokeObjectURL(url)
    })
    const file = await this.read(path)
    if (file && isOwned) url = URL.createObjectURL(file)
    return url
  }

  private async noteSize(path: string, size: number) {
    await this.index.set(path, size)
    this.tell({ path, size })
  }

  private tell(change: Change) {
    this.note(change)
    this.threads?.postMessage(change)
  }

  private note({ path, size }: Change) {
    this.sizes.set(path, size)
  }
}

/** The files of this device. In Node, where tests and the simulation run, they live in memory. */
export const files = globalThis.navigator?.storage
  ? new Files(originFiles, new BroadcastChannel('files'))
  : new Files(memoryFiles())
