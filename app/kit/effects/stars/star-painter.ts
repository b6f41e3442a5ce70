import type { Size } from '../painter.ts'
import { drawStar } from './draw-star.ts'
import { Meteor } from './meteor.ts'
import { newStars } from './star-dot.ts'

export class StarPainter {
  private readonly context: OffscreenCanvasRenderingContext2D
  private readonly stars
  private readonly meteors = Array.from({ length: 5 }, () => new Meteor())
  private size: Size = { width: 0, height: 0 }

  constructor(canvas: OffscreenCanvas, starCount: number) {
    this.context = canvas.getContext('2d')!
    this.stars = newStars(starCount)
  }

  /** The page's pixels, each of which is as wide as `density` of the canvas. */
  resize(size: Size, density: number) {
    this.size = size
    this.context.canvas.width = Math.round(size.width * density)
    this.context.canvas.height = Math.round(size.height * density)
    this.context.scale(density, density)
    this.paint(0)
  }

  /** `frames` sixtieths of a second after the last picture. */
  paint(frames: number) {
    const { context, size } = this
    context.clearRect(0, 0, size.width, size.height)
    for (const meteor of this.meteors) {
      meteor.move(frames)
      meteor.draw(context, size)
    }
    for (const star of this.stars) {
      star.move(frames)
      drawStar(context, star, size)
    }
  }
}
