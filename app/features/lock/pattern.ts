/** The points of the grid are counted row by row from the top left; the grid is 300 wide. */
export const placeOf = (point: number) => ({ x: 50 + (point % 3) * 100, y: 50 + Math.floor(point / 3) * 100 })

const points = [0, 1, 2, 3, 4, 5, 6, 7, 8]
const reach = 38

export const pointAt = (x: number, y: number) =>
  points.find((point) => Math.hypot(placeOf(point).x - x, placeOf(point).y - y) < reach)

/** A line takes along the point that it passes over. */
export function extend(drawn: readonly number[], next: number) {
  const added = [between(drawn.at(-1) ?? next, next), next]
  return [...new Set([...drawn, ...added])]
}

function between(from: number, to: number) {
  const [start, end] = [placeOf(from), placeOf(to)]
  return pointAt((start.x + end.x) / 2, (start.y + end.y) / 2) ?? to
}
