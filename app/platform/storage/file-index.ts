import { openKeyValues } from '../key-values.ts'

/** Sizes in bytes by path. */
export type Sizes = Record<string, number>

const bucketCount = 64

/**
 * Remembers the size of every file. Listing the folders themselves takes a second for 20,000 names.
 * As many small values aren't faster, and one large value would be rewritten for each file: hence buckets.
 */
export class FileIndex {
  private stored = openKeyValues('file-index')

  async load(): Promise<Sizes> {
    return Object.assign({}, ...(await this.stored.entries()).map(([, sizes]) => sizes))
  }

  set(path: string, size: number) {
    return this.stored.update(bucketOf(path), (sizes) => ({ ...(sizes as Sizes), [path]: size }))
  }

  remove(path: string) {
    return this.stored.update(bucketOf(path), (sizes) => {
      const { [path]: _, ...others } = (sizes ?? {}) as Sizes
      return others
    })
  }
}

function bucketOf(path: string) {
  let hash = 0
  for (let i = 0; i < path.length; i++) hash = (hash * 31 + path.charCodeAt(i)) % 65521
  return String(hash % bucketCount)
}
