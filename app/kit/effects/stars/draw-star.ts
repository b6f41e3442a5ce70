/*
 * Paints one star at a time onto an offscreen canvas. drawStar places a prepared picture of the
 * star, drawn on first use and kept until its colour changes, and strokes rays over it for giants
 * and for bright medium stars. Places arrive as shares of the canvas and become page pixels here.
 * Alpha, stroke colour and line width stay changed afterwards, so whatever is drawn next has to
 * set its own.
 */
import type { Size } from '../painter.ts'
import type { StarDot } from './star-dot.ts'

/** Pixels of a sprite for one of the page. */
const density = 3
/** How far a star's glow reaches, in its radii. */
const reach = 4

/**
 * Held weakly, so a picture can go along with its star.
 */
const sprites = new WeakMap<StarDot, { color: string; picture: OffscreenCanvas }>()

/** A star with its glow, which would be too slow to blur in each frame. */
function spriteOf(star: StarDot) {
  const known = sprites.get(star)
  // A star may change its colour while it lives; the picture in the old colour is then drawn anew
  // and replaced.
  if (known?.color === star.color) return known.picture
  const picture = drawSprite(star)
  sprites.set(star, { color: star.color, picture })
  return picture
}

function drawSprite({ radius, color, size }: StarDot) {
  // Rounded up to whole pixels: a radius of 2 gives 2 * 4 * 3 = 24, so a picture 48 pixels wide.
  const half = Math.ceil(radius * reach * density)
  const picture = new OffscreenCanvas(2 * half, 2 * half)
  const canvas = picture.getContext('2d')!
  const hasPoints = size === 'large' || size === 'giant'
  canvas.translate(half, half)
  canvas.scale(density, density)
  canvas.fillStyle = canvas.shadowColor = color
  // A canvas doesn't apply its scale to shadows, so the density has to be multiplied in by hand.
  canvas.shadowBlur = 2 * radius * density
  canvas.fill(hasPoints ? fivePoints(radius) : disc(radius))
  if (hasPoints) {
    canvas.fillStyle = 'white'
    canvas.fill(disc(0.2 * radius))
  }
  return picture
}

function disc(radius: number) {
  const path = new Path2D()
  path.arc(0, 0, radius, 0, 2 * Math.PI)
  return path
}

function fivePoints(radius: number) {
  const path = new Path2D()
  for (let point = 0; point < 10; point++) {
    const angle = (point * Math.PI) / 5 - Math.PI / 2
    // Ten corners, 36 degrees apart and starting straight up, lie in turn on the full radius and
    // at 0.4 of it.
    const distance = point % 2 ? 0.4 * radius : radius
    path.lineTo(Math.cos(angle) * distance, Math.sin(angle) * distance)
  }
  path.closePath()
  return path
}

export function drawStar(canvas: OffscreenCanvasRenderingContext2D, star: StarDot, { width, height }: Size) {
  const { radius, breath, brightness } = star
  const [x, y] = [star.x * width, star.y * height]
  const half = radius * reach * (0.9 + 0.1 * breath)
  canvas.globalAlpha = brightness
  canvas.drawImage(spriteOf(star), x - half, y - half, 2 * half, 2 * half)
  canvas.strokeStyle = star.color
  if (star.size === 'giant') drawRays(canvas, x, y, { count: 8, length: radius * 3 * (0.8 + 0.4 * breath), width: 1, alpha: 0.3 * brightness })
  if (star.size === 'medium' && brightness > 0.5)
    drawRays(canvas, x, y, { count: 4, length: radius * (2 + 0.5 * breath), width: 0.5, alpha: 0.28 * brightness })
}

interface Rays {
  count: number
  length: number
  width: number
  alpha: number
}

function drawRays(canvas: OffscreenCanvasRenderingContext2D, x: number, y: number, { count, length, width, alpha }: Rays) {
  canvas.globalAlpha = alpha
  canvas.lineWidth = width
  canvas.beginPath()
  for (let ray = 0; ray < count; ray++) {
    const angle = (ray * 2 * Math.PI) / count
    canvas.moveTo(x, y)
    canvas.lineTo(x + Math.cos(angle) * length, y + Math.sin(angle) * length)
  }
  canvas.stroke()
}
