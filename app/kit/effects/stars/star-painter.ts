import type { Painter, Size } from '../painter.ts'
import { drawStar } from './draw-star.ts'
import { Meteor } from './meteor.ts'
import { newStars, type StarDot } from './star-dot.ts'

export class StarPainter implements Painter {
  private readonly stars: StarDot[]
  private readonly meteors = Array.from({ length: 5 }, () => new Meteor())

  constructor(starCount: number) {
    this.stars = newStars(starCount)
  }

  paint(canvas: CanvasRenderingContext2D, size: Size, frames: number) {
    for (const meteor of this.meteors) {
      meteor.move(frames)
      meteor.draw(canvas, size)
    }
    for (const star of this.stars) {
      star.move(frames)
      drawStar(canvas, star, size)
    }
  }
}
