/*
 * Lets fifty points of light drift over a canvas and keeps the places of the words free. Each
 * paint moves the points, draws them all and then clears the rectangles of the elements that
 * findWords returns at that moment, so words may move or change between frames.
 */
import { between, random } from '#app/base/random.ts'
import { ParticlePainter, type Particle } from '#app/kit/effects/decorations/particle-painter.ts'
import { wrap, type Painter, type Size } from '#app/kit/effects/painter.ts'

interface DriftingParticle extends Particle {
  /**
   * In pixels per frame, at most half a pixel either way.
   */
  speedX: number
  speedY: number
}

/** So far beyond the edges they change sides. */
const beyond = 10

const newParticle = ({ width, height }: Size): DriftingParticle => ({
  x: random() * width,
  y: random() * height,
  speedX: between(-0.5, 0.5),
  speedY: between(-0.5, 0.5),
  radius: between(1, 4),
  opacity: between(0.4, 1),
})

/** Points of light that drift over the whole page, and behind what is written there. */
export class DriftingParticles implements Painter {
  private readonly particles: DriftingParticle[] = []
  /**
   * It is given the list while that is still empty, so the list has to be declared first and
   * changed in place, not replaced.
   */
  private readonly painter = new ParticlePainter(this.particles)
  private readonly findWords: () => Iterable<Element>

  constructor(findWords: () => Iterable<Element>) {
    this.findWords = findWords
  }

  paint(canvas: CanvasRenderingContext2D, size: Size, frames: number) {
    // Filled at the first paint, since the size is not known before.
    while (this.particles.length < 50) this.particles.push(newParticle(size))
    for (const particle of this.particles) {
      // The shift makes the range start at 0 for wrap. On a width of 300, an x of 311 becomes 321,
      // wraps at 320 to 1 and ends at -9, just out of sight on the left.
      particle.x = wrap(particle.x + particle.speedX * frames + beyond, size.width + 2 * beyond) - beyond
      particle.y = wrap(particle.y + particle.speedY * frames + beyond, size.height + 2 * beyond) - beyond
    }
    this.painter.paint(canvas)
    // Both rectangles are measured from the window, so their difference is the place on the
    // canvas.
    const place = canvas.canvas.getBoundingClientRect()
    for (const words of this.findWords()) {
      const { x, y, width, height } = words.getBoundingClientRect()
      canvas.clearRect(x - place.x, y - place.y, width, height)
    }
  }
}
