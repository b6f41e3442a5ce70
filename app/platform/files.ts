import type { Cancel, Disposable } from '#app/base/lifetime.ts'
import { memoryFiles, originFiles, type FileStore } from './file-store.ts'

/** Ends what it owns when it ends itself, as a controller or a `Lifetime` does. */
export interface Owner {
  own(thing: Cancel | Disposable): unknown
}

interface Change {
  path: string
  isThere: boolean
}

export const folders = {
  photo: 'Nimbra/Photo',
  video: 'Nimbra/Video',
  cacheThumbnail: 'Nimbra/CacheThumbnail',
} as const

/**
 * The app's files under paths such as "Nimbra/Photo/88-57.jpg", for pages and workers alike.
 * Every thread keeps all names in memory, so that `has` answers at once.
 */
export class Files {
  private known = new Map<string, boolean>()
  private readonly store: FileStore
  private readonly threads: BroadcastChannel | undefined

  constructor(store: FileStore, threads?: BroadcastChannel) {
    this.store = store
    this.threads = threads
    threads?.addEventListener('message', ({ data }: MessageEvent<Change>) => this.note(data))
  }

  /** Learns which files there are; changes that arrive meanwhile are newer than the list. */
  async open() {
    const lists = await Promise.all(Object.values(folders).map((folder) => this.store.list(folder)))
    for (const path of lists.flat()) if (!this.known.has(path)) this.known.set(path, true)
  }

  has = (path: string) => this.known.get(path) === true

  read = (path: string) => this.store.read(path)

  /** Keeps the old file when anything goes wrong. An empty file is refused: it counts as missing everywhere. */
  async write(path: string, content: Blob | Uint8Array<ArrayBuffer>) {
    const blob = content instanceof Blob ? content : new Blob([content])
    if (blob.size === 0) throw new Error(`"${path}" would be empty`)
    await this.store.write(path, blob)
    this.tell({ path, isThere: true })
  }

  async remove(path: string) {
    await this.store.remove(path)
    this.tell({ path, isThere: false })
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

  private tell(change: Change) {
    this.note(change)
    this.threads?.postMessage(change)
  }

  private note({ path, isThere }: Change) {
    this.known.set(path, isThere)
  }
}

/** The files of this device. In Node, where tests and the simulation run, they live in memory. */
export const files = globalThis.navigator?.storage
  ? new Files(originFiles, new BroadcastChannel('files'))
  : new Files(memoryFiles())
