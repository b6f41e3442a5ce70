/**
 * Measures how wide a text is in pixels, with one canvas context that is made at the first call
 * and then kept.
 */
let ruler: CanvasRenderingContext2D | undefined

/** In the app's own font. */
export function textWidth(text: string, size: number) {
  ruler ??= document.createElement('canvas').getContext('2d')!
  // Set each time, because the shared context keeps the size of the last call.
  ruler.font = `${size}px ${getComputedStyle(document.documentElement).fontFamily}`
  return ruler.measureText(text).width
}
