/*
 * Draws white rings that grow from paint to paint. Their radii are the painter's own state and are
 * never set back, so one instance plays the effect once.
 */
import type { Painter, Size } from '../painter.ts'

interface Point {
  x: number
  y: number
}

/** Four rings that widen around a point and fade; a new painter begins anew. */
export class RipplePainter implements Painter {
  private readonly center: Point
  private readonly rings = [0.7, 0.5, 0.3, 0.1].map((opacity, index) => ({ opacity, radius: 20 * index }))

  constructor(center: Point) {
    this.center = center
  }

  paint(canvas: CanvasRenderingContext2D, _: Size, frames: number) {
    canvas.strokeStyle = 'white'
    canvas.lineWidth = 1.5
    for (const ring of this.rings) {
      // A ring of 0.5 is drawn at 0.25 when its radius is 50, and vanishes from 100 on. A canvas
      // ignores a negative alpha and would keep the one before, hence the lower bound.
      canvas.globalAlpha = ring.opacity * Math.max(1 - ring.radius / 100, 0)
      canvas.beginPath()
      canvas.arc(this.center.x, this.center.y, ring.radius, 0, 2 * Math.PI)
      canvas.stroke()
      // Grows by elapsed frames rather than by calls, so a slow screen shows the same speed.
      ring.radius += 1.5 * frames
    }
  }
}
