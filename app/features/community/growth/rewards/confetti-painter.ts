/*
 * Animates confetti on a canvas. With each paint the sources throw new pieces by chance into one
 * shared list, those that have fallen out of sight are dropped, and the rest are moved and drawn.
 * Chance and movement are both scaled by the number of frames that have passed, so the pace
 * doesn't depend on how often it is painted.
 */
import { between, random, randomBelow } from '#app/base/random.ts'
import type { Painter, Size } from '#app/kit/effects/painter.ts'

interface Source {
  /** The part of the height at which it stands. */
  y: number
  /** In radians, clockwise from the right; without one all flies apart from the middle. */
  direction?: number
  /**
   * In pixels per frame; each piece gets a force of its own between the two.
   */
  speed: [least: number, most: number]
  /** How often it throws, in sixtieths of a second, and how many pieces at once. */
  chance: number
  count: number
  gravity: number
  shape: () => Path2D
  color: () => string
}

interface Piece {
  x: number
  y: number
  speedX: number
  speedY: number
  turn: number
  color: string
  shape: Path2D
  gravity: number
}

/**
 * The corner lies up and left of the origin, so that a strip turns about a point inside it: its
 * exact middle if it is 24 by 12.
 */
const strip = () => {
  const path = new Path2D()
  path.rect(-12, -6, between(20, 30), between(10, 15))
  return path
}

function star() {
  const path = new Path2D()
  const size = between(10, 15)
  // Ten corners, 36 degrees apart, lie by turns far out and close in: a size of 10 gives radii of
  // 10 and 4. Filling closes the outline.
  for (let point = 0; point < 10; point++) {
    const angle = (point * Math.PI) / 5
    const radius = point % 2 ? size / 2.5 : size
    path.lineTo(radius * Math.cos(angle), radius * Math.sin(angle))
  }
  return path
}

const starColors = ['#4caf50', '#2196f3', '#e91e63', '#ff9800', '#9c27b0']
const colorOfStar = () => starColors[randomBelow(starColors.length)]!
const anyColor = () => `hsl(${randomBelow(360)} 80% 60%)`

/**
 * On a canvas y grows downwards, so a quarter turn clockwise from the right points down, and its
 * negative up.
 */
const down = Math.PI / 2
const sources: Source[] = [
  { y: 0.5, speed: [5, 20], chance: 0.02, count: 10, gravity: 0.2, shape: star, color: colorOfStar },
  { y: 0, direction: down, speed: [2, 5], chance: 0.05, count: 50, gravity: 1, shape: strip, color: anyColor },
  { y: 1, direction: -down, speed: [20, 50], chance: 0.01, count: 20, gravity: 0.3, shape: strip, color: anyColor },
]
/**
 * The share of its speed that a piece loses per frame. It also limits the fall, to gravity divided
 * by drag: 1 / 0.05 = 20 pixels per frame for the strips from the top.
 */
const drag = 0.05

/** Paper that flies from the middle of the screen and from both its ends. */
export class ConfettiPainter implements Painter {
  private pieces: Piece[] = []

  paint(canvas: CanvasRenderingContext2D, size: Size, frames: number) {
    // A chance of 0.05 means about three throws in 60 frames. A source throws at most once per
    // paint.
    for (const source of sources) if (random() < source.chance * frames) this.throw(source, size)
    // Below the lower edge a piece has 20 pixels to vanish in, and stays longer only while it is
    // still rising. Above the upper edge none is dropped, since it will come down again.
    this.pieces = this.pieces.filter(({ y, speedY }) => y < size.height + 20 || speedY < 0)
    for (const piece of this.pieces) {
      move(piece, frames)
      // Without this pair the shift and turn of one piece would add to those of the next.
      canvas.save()
      canvas.translate(piece.x, piece.y)
      canvas.rotate(piece.turn)
      canvas.fillStyle = piece.color
      canvas.fill(piece.shape)
      canvas.restore()
    }
  }

  private throw({ y, direction, speed, count, gravity, shape, color }: Source, size: Size) {
    for (let piece = 0; piece < count; piece++) {
      // A given direction is spread by 0.6 radians, about 34 degrees, to either side.
      const angle = direction === undefined ? between(0, 2 * Math.PI) : direction + between(-0.6, 0.6)
      const force = between(...speed)
      this.pieces.push({
        x: size.width * (direction === undefined ? 0.5 : random()),
        y: size.height * y,
        speedX: force * Math.cos(angle),
        speedY: force * Math.sin(angle),
        turn: between(0, 2 * Math.PI),
        color: color(),
        shape: shape(),
        gravity,
      })
    }
  }
}

function move(piece: Piece, frames: number) {
  piece.speedX -= piece.speedX * drag * frames
  piece.speedY += (piece.gravity - piece.speedY * drag) * frames
  piece.x += piece.speedX * frames
  piece.y += piece.speedY * frames
  piece.turn += 0.05 * frames
}
