import { shallowReactive } from 'vue'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { Zoom } from './zoom.ts'

/** A file record or the address that an entry keeps. */
export type Viewed = DbFileInfo | string

/** One photo or film of a gallery. */
export class Slide {
  readonly of: Viewed
  readonly zoom = new Zoom()
  isLookedAt = false
  /** A film takes the taps for itself. */
  onTap?: () => void
  onHold?: (isHeld: boolean) => void

  constructor(of: Viewed) {
    this.of = of
    return shallowReactive(this)
  }
}
