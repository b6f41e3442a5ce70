import { shallowReactive } from 'vue'
import type { Cancel } from '#app/base/lifetime.ts'
import { glide } from '#app/kit/fingers/glide.ts'

/** A page turns if it would be more than half way after so many milliseconds. */
const momentum = 400

/** Pages that a finger turns one by one. The one in view stays where it is, whatever comes before or behind it. */
export class Pages<Of extends object> {
  current: Of
  /** Pixels from one page to the next. */
  length = 0
  /** How many pages a finger has led away from the current one; 0 at rest. */
  shift = 0
  all: readonly Of[]
  private stopGlide: Cancel = () => {}

  constructor(all: readonly Of[], index: number) {
    this.all = all
    this.current = all[index]!
    return shallowReactive(this)
  }

  get index() {
    return this.all.indexOf(this.current)
  }

  get count() {
    return this.all.length
  }

  /** The others aren't built: at rest that is all but the current one. */
  get seen() {
    const middle = this.index + this.shift
    return this.all.filter((_, index) => Math.abs(index - middle) < 1)
  }

  placeOf(page: Of) {
    return (this.all.indexOf(page) - this.index - this.shift) * this.length
  }

  has(way: number) {
    return this.all[this.index + way] !== undefined
  }

  /** If the current page is gone, the one that took its place comes into view. */
  replace(all: readonly Of[]) {
    const { index } = this
    this.all = all
    if (!all.includes(this.current)) this.current = all[Math.min(index, all.length - 1)]!
  }

  /** A finger has caught them. */
  hold() {
    this.stopGlide()
  }

  /** Beyond the first and the last page the finger pulls against a spring. */
  turnBy(pixels: number) {
    const middle = this.index + this.shift
    const isOutside = middle < 0 || middle > this.count - 1
    this.shift -= pixels / this.length / (isOutside ? 3 : 1)
  }

  /** The finger has let them go, with so many pixels in a millisecond. */
  settle(speed = 0) {
    const way = Math.sign(Math.round(this.shift - (speed * momentum) / this.length))
    this.turnTo(this.all[this.index + way] ?? this.current)
  }

  /** Glides from the page beside it; one that is further away is there at once. */
  turnTo(page: Of) {
    const shift = this.shift + this.index - this.all.indexOf(page)
    this.current = page
    this.shift = Math.abs(shift) < 2 ? shift : 0
    this.hold()
    if (this.shift) this.stopGlide = glide<'shift'>(this, { shift: 0 })
  }
}
