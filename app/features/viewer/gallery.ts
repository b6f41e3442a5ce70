import { shallowReactive } from 'vue'
import type { Cancel } from '#app/base/lifetime.ts'
import type { FingersHearer, Movement, Point, Size } from '#app/kit/fingers/fingers.ts'
import { glide } from '#app/kit/fingers/glide.ts'
import { Pages } from './pages.ts'
import { Slide, type Viewed } from './slide.ts'
import type { Frame } from './zoom.ts'

interface GalleryChoices {
  initialIndex?: number
  /** With it the whole page can be dragged away. */
  close?(): void
  /** On a photo; a film may take it for itself. */
  tap?(): void
}

type Course = 'pinch' | 'pan' | 'pages' | 'pull'

const gap = 50
/** How far from the edges a drag takes hold of the whole page. */
const grip = { sides: 60, ends: 180 }
const farEnough = 100
const flick = 0.5

/** Decides whether fingers zoom and move a picture, turn the pages or drag everything away. */
export class Gallery implements FingersHearer {
  readonly slides: Pages<Slide>
  pullX = 0
  pullY = 0
  private readonly frame = shallowReactive<Frame>({ screen: { width: 0, height: 0 } })
  private readonly choices: GalleryChoices
  private course?: Course
  private start: Point = { x: 0, y: 0 }
  private stopGlide: Cancel = () => {}

  constructor(viewed: readonly Viewed[], choices: GalleryChoices = {}) {
    this.slides = new Pages(viewed.map((one) => new Slide(one, this.frame)), choices.initialIndex ?? 0)
    this.choices = choices
    return shallowReactive(this)
  }

  get current() {
    return this.slides.current
  }

  get screen() {
    return this.frame.screen
  }

  /** How far the page has been dragged away, up to 1. */
  get awayness() {
    return Math.min(Math.hypot(this.pullX, this.pullY) / (this.screen.height / 2 || 1), 1)
  }

  fit(screen: Size) {
    this.frame.screen = screen
    this.slides.length = screen.width + gap
  }

  /** Films play only where somebody looks. */
  look() {
    this.current.isLookedAt = true
  }

  begin(at: Point) {
    this.start = at
    this.course = undefined
    this.stopGlide()
    this.slides.hold()
    this.current.zoom.hold()
  }

  move(movement: Movement) {
    this.course = this.courseFor(movement)
    const { dx, dy, growth, at } = movement
    if (this.course === 'pages') this.slides.turnBy(dx)
    else if (this.course === 'pull') this.pullBy(dx, dy)
    else {
      this.current.zoom.moveBy(dx, dy)
      if (growth !== 1) this.current.zoom.zoomBy(growth, at)
    }
  }

  end(speed: Point) {
    const { course } = this
    this.course = undefined
    if (course === 'pull') return this.endPull(speed)
    this.current.zoom.settle(course === 'pan' ? speed : { x: 0, y: 0 })
    this.turn(() => this.slides.settle(course === 'pages' ? speed.x : 0))
  }

  tap() {
    if (this.current.onTap) this.current.onTap()
    else this.choices.tap?.()
  }

  doubleTap(at: Point) {
    this.current.zoom.toggle(at)
  }

  hold(isHeld: boolean) {
    this.current.onHold?.(isHeld)
  }

  turnTo(of: Viewed) {
    const slide = this.slides.all.find((slide) => slide.of === of)
    if (slide) this.turn(() => this.slides.turnTo(slide))
  }

  /** What was there before stays as the user left it. */
  show(viewed: readonly Viewed[]) {
    const known = new Map(this.slides.all.map((slide) => [slide.of, slide]))
    this.turn(() => this.slides.replace(viewed.map((of) => known.get(of) ?? new Slide(of, this.frame))))
  }

  /** Whether a drag is for the photos here, and not for what lies around them. */
  wants({ dx, dy, count }: Movement) {
    const isTurning = this.slides.shift !== 0
    return count > 1 || !this.current.zoom.isInitial || isTurning || Math.abs(dx) > Math.abs(dy)
  }

  private turn(toAnother: () => void) {
    const left = this.current
    toAnother()
    if (this.current === left) return
    this.current.isLookedAt = left.isLookedAt
    left.leave()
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
    if (isSideways && this.slides.has(-Math.sign(way.x))) return 'pages'
    if (this.choices.close && zoom.isInitial && this.isGripped()) return 'pull'
    return isSideways ? 'pages' : 'pan'
  }

  private isGripped() {
    const { x, y } = this.start
    const { width, height } = this.screen
    return Math.min(x, width - x) <= grip.sides || Math.min(y, height - y) <= grip.ends
  }

  private pullBy(dx: number, dy: number) {
    this.pullX += dx
    this.pullY += dy
  }

  private endPull({ x, y }: Point) {
    const isFlicked = Math.hypot(x, y) > flick && x * this.pullX + y * this.pullY > 0
    if (isFlicked || Math.hypot(this.pullX, this.pullY) > farEnough) this.choices.close?.()
    else this.stopGlide = glide<'pullX' | 'pullY'>(this, { pullX: 0, pullY: 0 }, 500)
  }
}
