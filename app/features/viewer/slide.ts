import { shallowReactive } from 'vue'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { isLivePhoto, isVideo } from '#app/data/file/file-reference.ts'
import { Film } from './film.ts'
import { Zoom, type Frame } from './zoom.ts'

/** A file record or the address that an entry keeps. */
export type Viewed = DbFileInfo | string

let lastId = 0

/** One photo or film of a gallery. */
export class Slide {
  readonly id = ++lastId
  readonly of: Viewed
  readonly zoom: Zoom
  readonly film = new Film()
  isLookedAt = false
  /** A film takes the taps for itself. */
  onTap?: () => void
  onHold?: (isHeld: boolean) => void

  constructor(of: Viewed, frame: Frame) {
    this.of = of
    this.zoom = new Zoom(frame)
    return shallowReactive(this)
  }

  get isFilm() {
    return typeof this.of === 'string' ? isVideo(this.of) : this.of.isVideo()
  }

  get isLivePhoto() {
    return typeof this.of === 'string' ? isLivePhoto(this.of) : this.of.isLivePhoto()
  }

  leave() {
    this.isLookedAt = false
    this.zoom.reset()
  }
}
