export interface ChartPoint {
  x: number
  y: number
  /** Stands above the dot. */
  name?: string
  /** Its dot's, where it isn't the curve's. */
  colour?: string
}

export interface ChartCurve {
  points: readonly ChartPoint[]
  /** The primary one unless another is given. */
  colour?: string
  /** Only compared with: dashed, without dots, and a touch doesn't find it. */
  isReference?: boolean
  /** Dots without a line. */
  isScattered?: boolean
  /** The line ends here, the dots go on. */
  lineEnd?: number
}

/** An SVG path through all points, from left to right, that never swings higher or lower than they are. */
export function curveThrough(points: readonly ChartPoint[]) {
  const slopes = points.slice(1).map(({ x, y }, index) => (y - points[index]!.y) / (x - points[index]!.x || 1))
  const tangents = points.map((_, index) => meanSlope(slopes[index - 1] ?? slopes[index], slopes[index] ?? slopes[index - 1]))
  return points
    .map(({ x, y }, index) => {
      if (!index) return `M${x} ${y}`
      const before = points[index - 1]!
      const third = (x - before.x) / 3
      return `C${before.x + third} ${before.y + tangents[index - 1]! * third} ${x - third} ${y - tangents[index]! * third} ${x} ${y}`
    })
    .join('')
}

/** Level where the curve turns back. */
const meanSlope = (before = 0, after = 0) => (before * after > 0 ? (2 * before * after) / (before + after) : 0)
