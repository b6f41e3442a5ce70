import type { Painter } from '../painter.ts'

export interface Particle {
  /** Pixels; the owner moves it. */
  x: number
  y: number
  radius: number
  opacity: number
}

/** Pixels at which two particles lose sight of each other. */
const farthest = 100

/** White dots, joined by faint lines where they come close. */
export class ParticlePainter implements Painter {
  private readonly particles: readonly Particle[]

  constructor(particles: readonly Particle[]) {
    this.particles = particles
  }

  paint(canvas: CanvasRenderingContext2D) {
    canvas.fillStyle = canvas.strokeStyle = 'white'
    canvas.lineWidth = 0.5
    for (const [index, particle] of this.particles.entries()) {
      canvas.globalAlpha = particle.opacity
      canvas.beginPath()
      canvas.arc(particle.x, particle.y, particle.radius, 0, 2 * Math.PI)
      canvas.fill()
      for (const other of this.particles.slice(index + 1)) join(canvas, particle, other)
    }
  }
}

function join(canvas: CanvasRenderingContext2D, one: Particle, other: Particle) {
  const distance = Math.hypot(one.x - other.x, one.y - other.y)
  if (distance >= farthest) return
  canvas.globalAlpha = 0.4 * (1 - distance / farthest)
  canvas.beginPath()
  canvas.moveTo(one.x, one.y)
  canvas.lineTo(other.x, other.y)
  canvas.stroke()
}
