/**
 * Turns a two-finger pinch into zoom factors, measured against the distance and zoom at its start.
 */
const distanceOf = ([one, other]: TouchList) =>
  Math.hypot(one!.clientX - other!.clientX, one!.clientY - other!.clientY)

/** Listeners for an element that two fingers zoom: `v-on="pinch(() => zoom, zoomTo)"`. */
export function pinch(read: () => number, zoomTo: (factor: number) => unknown) {
  let start = { distance: 0, zoom: 1 }
  return {
    touchstart({ touches }: TouchEvent) {
      if (touches.length === 2) start = { distance: distanceOf(touches), zoom: read() }
    },
    touchmove({ touches }: TouchEvent) {
      // Fingers 100 pixels apart at zoom 2 that spread to 150 give 2 * 150 / 100 = 3.
      if (touches.length === 2) zoomTo((start.zoom * distanceOf(touches)) / start.distance)
    },
  }
}
