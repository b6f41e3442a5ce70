import type { Owner } from '#app/platform/files.ts'
import { observe } from '#app/store/row.ts'

/** A picture on a page, which fills in its address as soon as it is there. */
export class Picture {
  url = ''

  constructor() {
    return observe(this)
  }
}

interface Shown {
  picture: Picture
  holders: number
}

const spare = 200

/**
 * Views of one picture share its address. It outlives them for a while, so that a list that scrolls back or a page
 * that opens again shows it at once; then the memory is released.
 */
export class PicturePool {
  private readonly shown = new Map<string, Shown>()

  open(key: string, load: () => Promise<string>, owner: Owner): Picture {
    const shown = this.shown.get(key) ?? this.begin(load)
    this.shown.delete(key)
    this.shown.set(key, shown)
    shown.holders++
    let isHeld = true
    owner.own(() => {
      if (isHeld) shown.holders--
      isHeld = false
      this.releaseOldest()
    })
    return shown.picture
  }

  private begin(load: () => Promise<string>): Shown {
    const picture = new Picture()
    void load().then((url) => (picture.url = url))
    return { picture, holders: 0 }
  }

  private releaseOldest() {
    if (this.shown.size <= spare) return
    const unused = [...this.shown].filter(([, { holders, picture }]) => !holders && picture.url)
    for (const [key, { picture }] of unused.slice(0, -spare)) {
      this.shown.delete(key)
      URL.revokeObjectURL(picture.url)
    }
  }
}
