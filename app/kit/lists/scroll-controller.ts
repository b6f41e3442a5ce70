import { shallowReactive, watch } from 'vue'
import type { Cancel } from '#app/base/lifetime.ts'
import { painted } from '../frames.ts'
import type { RowKey } from './row-keys.ts'

/** A row and how far it lies below the upper edge of the view. */
export interface Place {
  key: RowKey
  distance: number
}

/** A finger that rests still moves so many pixels. */
const turn = 10

interface ScrollView {
  readonly offset: number
  readonly place?: Place
  scrollToTop(): void
  scrollToRow(key: RowKey): void
  /** The reader is about to be taken elsewhere. */
  leave?(): void
  stayAtEnd?(): void
}

/** A page's hold on a list. It outlives the list's view and brings the next one to the same row. */
export class ScrollController {
  place?: Place
  /** From when the reader goes on until he turns back: what floats over the list is out of his way. */
  isReadingOn = false
  private view?: ScrollView
  private lastOffset = 0

  constructor() {
    return shallowReactive(this)
  }

  attach(view: ScrollView): Cancel {
    this.view = view
    return () => {
      if (this.view !== view) return
      this.place = view.place
      this.view = undefined
    }
  }

  get offset() {
    return this.view?.offset ?? 0
  }

  /** The list tells where it stands. */
  moved(offset: number) {
    if (offset > 0 && Math.abs(offset - this.lastOffset) < turn) return
    this.isReadingOn = offset > this.lastOffset && offset > 0
    this.lastOffset = offset
  }

  /** Goes there softly. */
  scrollToTop() {
    this.view?.scrollToTop()
  }

  /** Brings the row into view unless it is there already. It may have been added just now. */
  async scrollToRow(key: RowKey) {
    this.view?.leave?.()
    await painted()
    this.view?.scrollToRow(key)
  }

  /** For a chat: the reader follows it again, wherever he was. */
  stayAtEnd() {
    this.view?.stayAtEnd?.()
  }
}

/** Lends the list to whoever holds it, as long as its view is there. */
export function useScrollController(controller: () => ScrollController | undefined, view: ScrollView) {
  watch(controller, (current, _, onCleanup) => current && onCleanup(current.attach(view)), { immediate: true })
}
