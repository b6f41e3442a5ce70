import { clamp } from '#app/base/numbers.ts'

interface Slice {
  start: number
  share: number
}

interface Space {
  /** Of the ring. */
  radius: number
  /** Of the place around the ring. */
  height: number
  /** Of one badge with the gap below it. */
  step: number
}

/**
 * Where each slice's badge stands beside a ring, from its middle: at the height of the slice, as far as its neighbours
 * leave room. The last ones of a full side have none.
 */
export function placeBadges<S extends Slice>(slices: readonly S[], { radius, height, step }: Space) {
  const places = slices.map((slice) => {
    const angle = 2 * Math.PI * (slice.share === 1 ? 0.25 : slice.start + slice.share / 2)
    return { slice, rim: { x: radius * Math.sin(angle), y: -radius * Math.cos(angle) } }
  })
  const { left = [], right = [] } = Object.groupBy(places, ({ rim }) => (rim.x < 0 ? 'left' : 'right'))
  return [left, right].flatMap((side) => spread(side.slice(0, Math.floor(height / step)), { height, step }))
}

function spread<P extends { rim: { y: number } }>(places: P[], { height, step }: Omit<Space, 'radius'>) {
  const end = (height - step) / 2
  let free = -end
  return places
    .sort((one, other) => one.rim.y - other.rim.y)
    .map((place, index) => {
      const y = clamp(place.rim.y, free, end - (places.length - 1 - index) * step)
      free = y + step
      return { ...place, y }
    })
}
