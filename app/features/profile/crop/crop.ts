import { shallowReactive } from 'vue'
import type { Cancel } from '#app/base/lifetime.ts'
import { clamp } from '#app/base/numbers.ts'
import type { Movement, Point, Size } from '#app/kit/fingers/fingers.ts'
import { glide } from '#app/kit/fingers/glide.ts'
import type { Cut } from '#app/platform/pictures/image-work.ts'

const margin = 20
const largestZoom = 8
/** How near to a corner a finger takes hold of it. */
const reach = 28

/** A frame that never moves, and a picture that is turned, moved and zoomed behind it. It is never left empty. */
export class Crop {
  readonly picture: Size
  /** Width by height. */
  readonly aspectRatio: number
  /** The slider's, in degrees; the picture turns the other way. */
  angle = 0
  zoom = 1
  /** The picture's point in the middle of the frame, in its own pixels. */
  x: number
  y: number
  /** How large the frame is while a corner is drawn, and which corner that is: each side is -1 or 1. */
  share = 1
  corner?: Point
  isHeld = false
  private screen: Size = { width: 0, height: 0 }
  private stopGlide: Cancel = () => {}

  constructor(picture: Size, aspectRatio: number) {
    this.picture = picture
    this.aspectRatio = aspectRatio
    this.x = picture.width / 2
    this.y = picture.height / 2
    return shallowReactive(this)
  }

  fit(screen: Size) {
    this.screen = screen
  }

  /** Of the whole frame on the screen. */
  get frame(): Size {
    const width = Math.max(Math.min(this.screen.width - 2 * margin, (this.screen.height - 2 * margin) * this.aspectRatio), 1)
    return { width, height: width / this.aspectRatio }
  }

  get cut(): Cut {
    const width = this.widest / this.zoom
    return { x: this.x, y: this.y, width, height: width / this.aspectRatio, angle: -this.angle }
  }

  /** Pixels of the screen for one of the picture. */
  get scale() {
    return this.frame.width / this.cut.width
  }

  turnTo(angle: number) {
    this.angle = angle
    this.moveTo(this)
  }

  reset() {
    const { width, height } = this.picture
    this.angle = 0
    this.glideTo({ zoom: 1, x: width / 2, y: height / 2, share: 1 })
  }

  /** All points are counted from the middle of the frame. */
  hold({ x, y }: Point) {
    this.stopGlide()
    this.isHeld = true
    const { width, height } = this.frame
    const isAtCorner = Math.hypot(Math.abs(x) - width / 2, Math.abs(y) - height / 2) < reach
    this.corner = isAtCorner ? { x: Math.sign(x), y: Math.sign(y) } : undefined
  }

  move({ dx, dy, growth, at, count }: Movement) {
    if (count > 1) this.corner = undefined
    if (this.corner) return this.drawCorner(at)
    const before = this.pointAt({ x: at.x - dx, y: at.y - dy })
    this.zoom = clamp(this.zoom * growth, 1, largestZoom)
    const now = this.pointAt(at)
    this.moveTo({ x: this.x + before.x - now.x, y: this.y + before.y - now.y })
  }

  /** What is in a smaller frame then fills the whole one. */
  release() {
    this.isHeld = false
    const { corner, share } = this
    if (!corner || share === 1) return
    const { width, height } = this.frame
    const middle = this.pointAt({ x: (corner.x * (share - 1) * width) / 2, y: (corner.y * (share - 1) * height) / 2 })
    const zoom = this.zoom / share
    this.glideTo({ zoom, ...this.within(middle, zoom), share: 1 })
  }

  stop() {
    this.stopGlide()
  }

  /** The corner opposite stays where it is. */
  private drawCorner({ x, y }: Point) {
    const { width, height } = this.frame
    const share = Math.max((x * this.corner!.x) / width, (y * this.corner!.y) / height) + 0.5
    const room = 1 + margin / Math.max(width, height)
    this.share = clamp(share, this.zoom / largestZoom, Math.min(room, this.zoom))
  }

  private glideTo(target: Record<'zoom' | 'x' | 'y' | 'share', number>) {
    this.stopGlide()
    this.stopGlide = glide<'zoom' | 'x' | 'y' | 'share'>(this, target, 200)
  }

  private moveTo(point: Point) {
    Object.assign(this, this.within(point, this.zoom))
  }

  private get turn() {
    const angle = (this.angle * Math.PI) / 180
    return { sin: Math.sin(angle), cos: Math.cos(angle) }
  }

  /** The width of the largest frame that fits into the turned picture. */
  private get widest() {
    const [{ width, height }, sin, cos] = [this.picture, Math.abs(this.turn.sin), this.turn.cos]
    return Math.min(width / (cos + sin / this.aspectRatio), height / (sin + cos / this.aspectRatio))
  }

  /** The nearest middle with which the frame lies in the picture. */
  private within({ x, y }: Point, zoom: number): Point {
    const [sin, cos, width] = [Math.abs(this.turn.sin), this.turn.cos, this.widest / zoom]
    const height = width / this.aspectRatio
    const room = { x: (width * cos + height * sin) / 2, y: (width * sin + height * cos) / 2 }
    return {
      x: clamp(x, room.x, Math.max(this.picture.width - room.x, room.x)),
      y: clamp(y, room.y, Math.max(this.picture.height - room.y, room.y)),
    }
  }

  /** The picture's point at a place of the screen. */
  private pointAt({ x, y }: Point): Point {
    const { sin, cos } = this.turn
    return { x: this.x + (x * cos - y * sin) / this.scale, y: this.y + (x * sin + y * cos) / this.scale }
  }
}
