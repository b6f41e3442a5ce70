/*
 * Lets shooting stars cross the sky now and then. A Meteor either waits or holds a flight: move
 * advances the flight or, while there is none, takes a chance on starting one, and draw shows its
 * present state as a tail with a glowing head. Places are shares of the canvas until draw turns
 * them into pixels.
 */
import { between, random } from '#app/base/random.ts'
import type { Size } from '../painter.ts'

interface Flight {
  /** Shares of the canvas's width and height, also beyond its edges. */
  from: { x: number; y: number }
  to: { x: number; y: number }
  speed: number
  width: number
  brightness: number
  /** A share of the way. */
  tail: number
}

/** Comes in from above on either side. */
function newFlight(): Flight {
  const isRightwards = random() < 0.5
  const start = isRightwards ? between(-0.4, -0.2) : between(1, 1.2)
  const way = between(0.8, 1.1)
  return {
    from: { x: start, y: between(-0.3, -0.1) },
    to: { x: isRightwards ? start + way : start - way, y: between(0.6, 0.96) },
    speed: between(0.005, 0.015),
    width: between(1, 3),
    brightness: between(0.7, 1),
    tail: between(0.25, 0.5),
  }
}

const white = (alpha: number) => `rgb(255 255 255 / ${alpha})`

/** A shooting star; of five, one comes every few seconds. */
export class Meteor {
  private flight?: Flight
  private progress = 0

  move(frames: number) {
    if (this.flight) this.progress += this.flight.speed * frames
    if (this.progress >= 1) this.flight = undefined
    // The chance grows with the time passed: one start in about 2000 waiting frames, and none when
    // 0 frames have passed.
    if (this.flight || random() >= 0.0005 * frames) return
    this.flight = newFlight()
    // The last flight left this at 1 or more, which would end the new one at the next move.
    this.progress = 0
  }

  draw(canvas: OffscreenCanvasRenderingContext2D, { width, height }: Size) {
    if (!this.flight) return
    const { from, to, tail, brightness } = this.flight
    const placeAt = (progress: number) =>
      [(from.x + (to.x - from.x) * progress) * width, (from.y + (to.y - from.y) * progress) * height] as const
    const head = placeAt(this.progress)
    // The gradient spans the whole way and not just the tail, so the meteor grows brighter as it
    // nears its end.
    const light = canvas.createLinearGradient(...placeAt(0), ...placeAt(1))
    light.addColorStop(0, white(0))
    light.addColorStop(0.4, white(0.1))
    light.addColorStop(0.8, white(0.3 * brightness))
    light.addColorStop(1, white(brightness))
    canvas.globalAlpha = brightness
    canvas.strokeStyle = light
    canvas.lineWidth = this.flight.width
    canvas.lineCap = 'round'
    canvas.beginPath()
    // The tail shortens on the way: with 0.5 it begins at -0.2 when the head is at 0.2, at 0.7
    // when it is at 0.8, and has no length at the end.
    canvas.moveTo(...placeAt(this.progress - tail * (1 - this.progress)))
    canvas.lineTo(...head)
    canvas.stroke()
    drawGlow(canvas, head, 4 * this.flight.width)
  }
}

function drawGlow(canvas: OffscreenCanvasRenderingContext2D, [x, y]: readonly [number, number], radius: number) {
  const glow = canvas.createRadialGradient(x, y, 0, x, y, radius)
  glow.addColorStop(0, white(0.8))
  glow.addColorStop(0.3, white(0.3))
  glow.addColorStop(1, white(0))
  canvas.fillStyle = glow
  // The glow has faded to nothing at its radius, so the corners of this square don't show.
  canvas.fillRect(x - radius, y - radius, 2 * radius, 2 * radius)
}
