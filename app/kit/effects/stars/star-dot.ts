import { clamp } from '#app/base/numbers.ts'
import { between, random } from '#app/base/random.ts'
import { swing } from '../painter.ts'

/** Shares of the whole sky, by the last one's number, and how fast such a star fades in a frame. */
const sizes = {
  giant: { until: 0.02, radius: [5, 7], fading: 0.005 },
  large: { until: 0.1, radius: [3, 5], fading: 0.005 },
  medium: { until: 0.3, radius: [1.8, 3], fading: 0.005 },
  small: { until: 0.7, radius: [1, 1.8], fading: 0.01 },
  tiny: { until: 1, radius: [0.5, 1], fading: 0.01 },
} as const
export type StarSize = keyof typeof sizes

const sizeOf = (index: number, count: number) =>
  (Object.keys(sizes) as StarSize[]).find((size) => index < sizes[size].until * count)!

export const newStars = (count: number) => Array.from({ length: count }, (_, index) => new StarDot(sizeOf(index, count)))

const hsl = (hue: number, saturation: number, lightness: number) =>
  `hsl(${hue.toFixed()} ${(saturation * 100).toFixed()}% ${(lightness * 100).toFixed()}%)`

/** Most are bluish white, some warm, some violet. */
function firstColor() {
  const kind = random()
  if (kind < 0.7) return hsl(between(210, 240), between(0.1, 0.3), between(0.9, 1))
  if (kind < 0.85) return hsl(between(30, 60), 0.8, between(0.8, 1))
  return hsl(between(220, 280), 0.7, between(0.7, 1))
}

/** Greens would be too strong. */
function laterColor() {
  const hue = between(0, 360)
  return hsl(hue, hue > 50 && hue < 200 ? 0.2 : 0.7, 0.8)
}

/** The rays of the largest star end on the canvas. */
const lowest = 0.96

/** Shines, flickers at times, and sometimes goes out to come again elsewhere. */
export class StarDot {
  readonly size: StarSize
  readonly radius: number
  /** Shares of the canvas's width and height; below it the sky stays dark. */
  x = random()
  y = lowest * random()
  color = firstColor()
  private opacity = between(0.4, 1)
  private state: 'steady' | 'twinkling' | 'going' | 'coming' = random() < 0.1 ? 'twinkling' : 'steady'
  private progress = 1
  private frames = 0
  private readonly period = between(180, 600)
  private readonly twinkleSpeed = between(0.01, 0.04)
  private readonly twinkleAmount = between(0.2, 0.7)

  constructor(size: StarSize) {
    this.size = size
    const [least, most] = sizes[size].radius
    this.radius = between(least, most)
  }

  /** Each star breathes at its own pace, from 0 to 1 and back. */
  get breath() {
    return swing(this.frames / this.period)
  }

  get brightness() {
    const alpha = this.opacity * this.shareSeen * (0.8 + 0.2 * this.breath)
    return clamp(alpha, 0, 1)
  }

  private get shareSeen() {
    if (this.state === 'steady') return 1
    if (this.state === 'twinkling') return 1 - this.twinkleAmount * Math.sin(Math.PI * this.progress)
    return this.progress
  }

  move(frames: number) {
    this.frames += frames
    const { fading } = sizes[this.size]
    if (this.state === 'steady') return this.becomeRestless(0.001 * frames)
    if (this.state === 'coming') this.progress += fading * frames
    else this.progress -= (this.state === 'going' ? fading : this.twinkleSpeed) * frames
    if (this.state === 'going' && this.progress <= 0) this.comeElsewhere()
    else if (this.state === 'coming' ? this.progress >= 1 : this.progress <= -1) this.rest()
  }

  private becomeRestless(chance: number) {
    if (random() < chance) this.state = random() < 0.3 ? 'going' : 'twinkling'
  }

  private comeElsewhere() {
    this.state = 'coming'
    this.progress = 0
    this.x = random()
    this.y = lowest * random()
    this.opacity = between(0.4, 1)
    if (random() < 0.3) this.color = laterColor()
  }

  private rest() {
    this.state = 'steady'
    this.progress = 1
  }
}
