import { shallowReactive } from 'vue'
import type { Cancel } from '#app/base/lifetime.ts'
import type { FingersHearer, Movement } from './fingers.ts'
import { glide } from './glide.ts'
import { Slide, type Viewed } from './slide.ts'
import type { Point, Size } from './zoom.ts'

interface GalleryChoices {
  initialIndex: number
  /** The whole page can be dragged away. */
  canPull: boolean
  close(): void
}

type Course = 'pinch' | 'pan' | 'pages' | 'pull'

const gap = 50
/** How far from the edges a drag takes hold of the whole page. */
const grip = { sides: 60, ends: 180 }
const farEnough = 100
const flick = 0.5
/** A page turns if it would be more than half way after so many milliseconds. */
const momentum = 400

/** Decides whether fingers zoom and move a picture, turn the pages or drag everything away. */
export class Gallery implements FingersHearer {
  readonly slides: readonly Slide[]
  screen: Size = { width: 0, height: 0 }
  /** The slide in the middle; between two of them while pages turn. */
  position: number
  index: number
  pullX = 0
  pullY = 0
  private readonly choices: GalleryChoices
  private course?: Course
  private start: Point = { x: 0, y: 0 }
  private stopGlide: Cancel = () => {}

  constructor(viewed: readonly Viewed[], choices: GalleryChoices) {
    this.slides = viewed.map((one) => new Slide(one))
    this.choices = choices
    this.position = this.index = choices.initialIndex
    this.current.isLookedAt = true
    return shallowReactive(this)
  }

  get current() {
    return this.slides[this.index]!
  }

  /** Those beside the current one are ready when a finger brings them in; the others are released. */
  get near() {
    return this.slides.filter((_, index) => Math.abs(index - this.index) <= 1)
  }

  /** How far the page has been dragged away, up to 1. */
  get awayness() {
    return Math.min(Math.hypot(this.pullX, this.pullY) / (this.screen.height / 2 || 1), 1)
  }

  placeOf(slide: Slide) {
    return (this.slides.indexOf(slide) - this.position) * (this.screen.width + gap)
  }

  fit(screen: Size) {
    this.screen = screen
    for (const { zoom } of this.slides) zoom.screen = screen
  }

  begin(at: Point) {
    this.start = at
    this.course = undefined
    this.stopGlide()
    this.current.zoom.hold()
  }

  move(movement: Movement) {
    this.course = this.courseFor(movement)
    const { dx, dy, growth, at } = movement
    if (this.course === 'pages') this.turnBy(dx)
    else if (this.course === 'pull') this.pullBy(dx, dy)
    else {
      this.current.zoom.moveBy(dx, dy)
      if (growth !== 1) this.current.zoom.zoomBy(growth, at)
    }
  }

  end(speed: Point) {
    const { course } = this
    this.course = undefined
    if (course === 'pull') this.endPull(speed)
    else {
      this.current.zoom.settle(course === 'pan' ? speed : { x: 0, y: 0 })
      this.turnTo(course === 'pages' ? this.nextFor(speed.x) : this.index)
    }
  }

  tap() {
    if (this.current.onTap) this.current.onTap()
    else this.choices.close()
  }

  doubleTap(at: Point) {
    this.current.zoom.toggle(at)
  }

  hold(isHeld: boolean) {
    this.current.onHold?.(isHeld)
  }

  /** A drag keeps its course; a second finger turns only the moving of a picture into a pinch. */
  private courseFor({ dx, dy, count }: Movement): Course {
    const { course } = this
    if (course === 'pages' || course === 'pull') return course
    if (count > 1) return 'pinch'
    return course ? 'pan' : this.chooseCourse({ x: dx, y: dy })
  }

  private chooseCourse(way: Point): Course {
    const { zoom } = this.current
    if (!zoom.isInitial && zoom.canMove(way)) return 'pan'
    const isSideways = Math.abs(way.x) > Math.abs(way.y)
    if (isSideways && this.slides[this.index - Math.sign(way.x)]) return 'pages'
    if (this.choices.canPull && zoom.isInitial && this.isGripped()) return 'pull'
    return isSideways ? 'pages' : 'pan'
  }

  private isGripped() {
    const { x, y } = this.start
    const { width, height } = this.screen
    return Math.min(x, width - x) <= grip.sides || Math.min(y, height - y) <= grip.ends
  }

  /** Beyond the first and the last page the finger pulls against a spring. */
  private turnBy(dx: number) {
    const isOutside = this.position < 0 || this.position > this.slides.length - 1
    this.position -= dx / (this.screen.width + gap) / (isOutside ? 3 : 1)
  }

  private nextFor(speed: number) {
    const aim = Math.round(this.position - (speed * momentum) / this.screen.width)
    const next = Math.min(Math.max(aim, this.index - 1), this.index + 1)
    return Math.min(Math.max(next, 0), this.slides.length - 1)
  }

  private turnTo(index: number) {
    if (index !== this.index) {
      this.current.isLookedAt = false
      this.current.zoom.reset()
      this.index = index
      this.current.isLookedAt = true
    }
    if (this.position !== index) this.stopGlide = glide<'position'>(this, { position: index })
  }

  private pullBy(dx: number, dy: number) {
    this.pullX += dx
    this.pullY += dy
  }

  private endPull({ x, y }: Point) {
    const isFlicked = Math.hypot(x, y) > flick && x * this.pullX + y * this.pullY > 0
    if (isFlicked || Math.hypot(this.pullX, this.pullY) > farEnough) this.choices.close()
    else this.stopGlide = glide<'pullX' | 'pullY'>(this, { pullX: 0, pullY: 0 }, 500)
  }
}
