/*
 * Turns the pointer events of one element into begin, move, end, taps and holds for a hearer. The
 * first finger starts a press, which is over once it strays 8 pixels, is joined by another finger
 * or is lifted; after 500 ms at rest it counts as held. Movements are told as steps of the middle
 * between the fingers. A press that is still short when the last finger goes up becomes a tap,
 * told only after 250 ms, because another touch may make it a double one.
 */
import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'

export interface Point {
  x: number
  y: number
}

export interface Size {
  width: number
  height: number
}

export interface Movement {
  /**
   * The way since the last movement told, not since the touch began. The first one after a press
   * includes the pixels held back until then.
   */
  dx: number
  dy: number
  /** By how much the fingers went apart: 1 for a single one. */
  growth: number
  /** The middle between the fingers. */
  at: Point
  count: number
}

export interface FingersHearer {
  /**
   * Told for the first finger only; others that join show in the count of the next movement.
   */
  begin(at: Point): void
  move(movement: Movement): void
  /** With pixels in a millisecond. */
  end(speed: Point): void
  tap(at: Point): void
  doubleTap(at: Point): void
  /** A finger rests on one place, until it is lifted. */
  hold(isHeld: boolean): void
}

/** A slider and words that can be scrolled follow their own finger. */
export const isFree = (target: Element) => !target.closest('input, textarea, [data-scrolls]')

const slop = 8
const holdAfter = 500
const restsAfter = 100
/** From one tap to the touch that makes it a double one. */
export const secondTapWithin = 250

/** Tells what the fingers on an element do, however many there are. */
export class Fingers {
  private readonly hearer: FingersHearer
  private readonly fingers = new Map<number, Point>()
  private start: Point = { x: 0, y: 0 }
  private last = { x: 0, y: 0, spread: 0 }
  private speed = { x: 0, y: 0, time: 0 }
  /**
   * Also 'over' while no finger is down. In the other two states small movements are held back.
   */
  private press: 'short' | 'held' | 'over' = 'over'
  private cancelHold: Cancel = () => {}
  /**
   * Set only while a first tap waits to be told, which is how the next touch knows that it is the
   * second.
   */
  private cancelTap?: Cancel
  private isSecondTap = false

  constructor(hearer: FingersHearer) {
    this.hearer = hearer
  }

  listen(element: HTMLElement): Cancel {
    const listening = new AbortController()
    const { signal } = listening
    element.addEventListener('pointerdown', (event) => this.down(event), { signal })
    // On the window, so that a finger which leaves the element is still followed. Pointers that
    // didn't go down here are not in the map and are passed over.
    window.addEventListener('pointermove', (event) => this.move(event), { signal })
    for (const type of ['pointerup', 'pointercancel'] as const) {
      window.addEventListener(type, (event) => this.up(event), { signal })
    }
    return () => {
      listening.abort()
      // The timers don't hang on the signal, and would still tell a hold or a tap after the end.
      this.cancelHold()
      this.forgetTap()
    }
  }

  private down(event: PointerEvent) {
    if (!isFree(event.target as Element)) return
    this.fingers.set(event.pointerId, pointOf(event))
    // A finger that joins shifts the middle, from 0 to 50 for fingers at 0 and 100. Starting anew
    // from there keeps that jump from being told as a movement.
    this.last = this.middle()
    if (this.fingers.size > 1) return this.endPress()
    this.start = pointOf(event)
    this.speed = { x: 0, y: 0, time: event.timeStamp }
    this.press = 'short'
    // Has to be read before forgetTap clears it.
    this.isSecondTap = this.cancelTap !== undefined
    this.forgetTap()
    this.cancelHold = clock.after(holdAfter, () => this.beginHold())
    this.hearer.begin(this.start)
  }

  private move(event: PointerEvent) {
    if (!this.fingers.has(event.pointerId)) return
    this.fingers.set(event.pointerId, pointOf(event))
    const { x, y, spread } = this.middle()
    if (this.press !== 'over' && Math.hypot(x - this.start.x, y - this.start.y) < slop) return
    const [dx, dy] = [x - this.last.x, y - this.last.y]
    // A spread of 0 means a single finger and can't be divided by. From 100 to 150 pixels apart,
    // the growth is 1.5.
    const growth = this.last.spread ? spread / this.last.spread : 1
    this.last = { x, y, spread }
    this.endPress()
    this.measure(dx, dy, event.timeStamp)
    this.hearer.move({ dx, dy, growth, at: { x, y }, count: this.fingers.size })
  }

  private up(event: PointerEvent) {
    if (!this.fingers.delete(event.pointerId)) return
    if (this.fingers.size) {
      this.last = this.middle()
      return
    }
    // Asked before endPress, which sets the press to 'over'. A cancelled pointer is no tap.
    const isTap = this.press === 'short' && event.type === 'pointerup'
    this.endPress()
    // A finger that has rested for 100 ms before it is lifted throws nothing.
    this.hearer.end(event.timeStamp - this.speed.time < restsAfter ? this.speed : { x: 0, y: 0 })
    if (isTap && !(event.target as Element).closest('button')) this.tap(pointOf(event))
  }

  private tap(at: Point) {
    if (this.isSecondTap) return this.hearer.doubleTap(at)
    this.cancelTap = clock.after(secondTapWithin, () => {
      this.cancelTap = undefined
      this.hearer.tap(at)
    })
  }

  private forgetTap() {
    this.cancelTap?.()
    this.cancelTap = undefined
  }

  private beginHold() {
    this.press = 'held'
    this.hearer.hold(true)
  }

  private endPress() {
    this.cancelHold()
    // Only a hold that was told is taken back, so the hearer gets them in pairs.
    if (this.press === 'held') this.hearer.hold(false)
    this.press = 'over'
  }

  private measure(dx: number, dy: number, time: number) {
    const elapsed = Math.max(time - this.speed.time, 1)
    // Half the old speed, half the newest: 10 pixels in 10 ms give 0.5 from rest, then 0.75 after
    // the same again.
    const blend = (old: number, way: number) => (old + way / elapsed) / 2
    this.speed = { x: blend(this.speed.x, dx), y: blend(this.speed.y, dy), time }
  }

  private middle() {
    // The two fingers that have been down longest count; a single one is its own partner, with a
    // spread of 0. At least one must be down.
    const [one, other = one] = [...this.fingers.values()] as [Point, Point?]
    const spread = Math.hypot(one.x - other.x, one.y - other.y)
    return { x: (one.x + other.x) / 2, y: (one.y + other.y) / 2, spread }
  }
}

const pointOf = ({ clientX: x, clientY: y }: PointerEvent): Point => ({ x, y })
