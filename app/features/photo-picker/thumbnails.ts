import { debugLog } from '#app/base/log.ts'
import type { Cancel, Disposable } from '#app/base/lifetime.ts'
import { photoLibrary, type PhotoAsset } from '#app/platform/photo-library.ts'

interface Wish {
  asset: PhotoAsset
  /** Gets nothing when there is no picture. */
  show(url: string | undefined): void
}

/** So many are made at the same time. */
const atOnce = 4
/** So many stay in memory, more than any screen shows. */
const spare = 300
/** Pixels of the shorter side. */
const side = 200

/** Small pictures for cells that come and go: the newest wish is served first, and one that was taken back never. */
export class Thumbnails implements Disposable {
  private readonly made = new Map<string, string>()
  private readonly wishes: Wish[] = []
  private running = 0

  wish(asset: PhotoAsset, show: Wish['show']): Cancel {
    const url = this.made.get(asset.id)
    if (url) {
      this.keep(asset.id, url)
      show(url)
      return () => {}
    }
    const wish = { asset, show }
    this.wishes.push(wish)
    void this.work()
    return () => this.takeBack(wish)
  }

  dispose() {
    this.wishes.length = 0
    for (const url of this.made.values()) URL.revokeObjectURL(url)
    this.made.clear()
  }

  private takeBack(wish: Wish) {
    wish.show = () => {}
    const index = this.wishes.indexOf(wish)
    if (index >= 0) this.wishes.splice(index, 1)
  }

  private async work() {
    if (this.running >= atOnce) return
    this.running++
    for (let wish = this.wishes.pop(); wish; wish = this.wishes.pop()) wish.show(await this.make(wish.asset))
    this.running--
  }

  private async make(asset: PhotoAsset) {
    try {
      const picture = await photoLibrary.thumbnail(asset.id, coverOf(asset))
      return picture && this.keep(asset.id, URL.createObjectURL(picture))
    } catch (error) {
      debugLog(`"${asset.title}" has no thumbnail`, { error, tag: 'PhotoPicker' })
      return undefined
    }
  }

  private keep(id: string, url: string) {
    this.made.delete(id)
    this.made.set(id, url)
    if (this.made.size > spare) this.release(this.made.keys().next().value!)
    return url
  }

  private release(id: string) {
    URL.revokeObjectURL(this.made.get(id)!)
    this.made.delete(id)
  }
}

/** The box in which the shorter side gets its length, though never in a panorama. */
function coverOf({ width, height }: PhotoAsset) {
  const longer = side * Math.min(2, Math.max(width, height) / Math.min(width, height) || 1)
  return width > height ? { width: longer, height: side } : { width: side, height: longer }
}
