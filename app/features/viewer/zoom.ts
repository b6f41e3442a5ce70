import { shallowReactive } from 'vue'
import type { Cancel } from '#app/base/lifetime.ts'
import { clamp } from '#app/base/numbers.ts'
import type { Point, Size } from '#app/kit/fingers/fingers.ts'
import { glide } from '#app/kit/fingers/glide.ts'

/** What all photos of a gallery are shown in. */
export interface Frame {
  screen: Size
}

const limits = { least: 0.8, most: 5 }
const stretched = { least: 0.64, most: 6 }
const closer = 2.5
/** How many milliseconds a picture runs on at the speed with which it was let go. */
const momentum = 150

/** Where a picture stands. All that belongs to it, film and badge, is placed by this alone. */
export class Zoom {
  scale = 1
  /** From the middle of the screen to the middle of the picture. */
  x = 0
  y = 0
  picture?: Size
  private readonly frame: Frame
  private stopGlide: Cancel = () => {}

  constructor(frame: Frame) {
    this.frame = frame
    return shallowReactive(this)
  }

  get screen() {
    return this.frame.screen
  }

  get isInitial() {
    return this.scale === 1
  }

  /** The whole picture as large as the screen allows. */
  get fitted(): Size {
    const { width, height } = this.picture ?? this.screen
    const share = Math.min(this.screen.width / width, this.screen.height / height) || 0
    return { width: width * share, height: height * share }
  }

  get style() {
    const { width, height } = this.fitted
    return {
      width: `${width}px`,
      height: `${height}px`,
      transform: `translate(-50%, -50%) translate(${this.x}px, ${this.y}px) scale(${this.scale})`,
    }
  }

  /** Something of the picture is still hidden on the side from which it would come. */
  canMove({ x, y }: Point) {
    const isSideways = Math.abs(x) > Math.abs(y)
    const [way, place, room] = isSideways ? [x, this.x, this.roomAt().x] : [y, this.y, this.roomAt().y]
    return way > 0 ? place < room - 1 : place > 1 - room
  }

  moveBy(x: number, y: number) {
    this.x += x
    this.y += y
  }

  /** What lies under the fingers stays there. */
  zoomBy(growth: number, { x, y }: Point) {
    const scale = clamp(this.scale * growth, stretched.least, stretched.most)
    Object.assign(this, this.around({ x, y }, scale))
  }

  /** Close to what was tapped, or back to the whole. */
  toggle(at: Point) {
    this.glideTo(this.isInitial ? this.around(at, closer) : { scale: 1, x: 0, y: 0 })
  }

  /** Comes to rest inside its limits. */
  settle(speed: Point) {
    const scale = clamp(this.scale, limits.least, limits.most)
    const { x, y } = this.around({ x: this.screen.width / 2, y: this.screen.height / 2 }, scale)
    this.glideTo({ scale, x: x + speed.x * momentum, y: y + speed.y * momentum })
  }

  hold() {
    this.stopGlide()
  }

  reset() {
    this.hold()
    Object.assign(this, { scale: 1, x: 0, y: 0 })
  }

  private around(at: Point, scale: number) {
    const [x, y] = [at.x - this.screen.width / 2, at.y - this.screen.height / 2]
    const growth = scale / this.scale
    return { scale, x: x - (x - this.x) * growth, y: y - (y - this.y) * growth }
  }

  private glideTo({ scale, x, y }: Point & { scale: number }) {
    const room = this.roomAt(scale)
    const target = { scale, x: clamp(x, -room.x, room.x), y: clamp(y, -room.y, room.y) }
    this.stopGlide()
    this.stopGlide = glide<'scale' | 'x' | 'y'>(this, target)
  }

  private roomAt(scale = this.scale): Point {
    const { width, height } = this.fitted
    return {
      x: Math.max(width * scale - this.screen.width, 0) / 2,
      y: Math.max(height * scale - this.screen.height, 0) / 2,
    }
  }
}
