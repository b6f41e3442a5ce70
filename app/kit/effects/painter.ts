export interface Size {
  width: number
  height: number
}

/** Draws on an empty canvas, in the page's pixels. */
export interface Painter {
  /** `frames` sixtieths of a second after the last picture; none for the first one, and where nothing moves. */
  paint(canvas: CanvasRenderingContext2D, size: Size, frames: number): void
}

/** Pixels of a canvas for one of the page. Nobody sees more in what moves, and it would take the time of twice as many. */
export const finest = 2

/** What leaves on one side comes back on the other. */
export const wrap = (value: number, length: number) => ((value % length) + length) % length

/** Softly from 0 to 1 in one period, and back in the next. */
export const swing = (periods: number) => (1 - Math.cos(Math.PI * periods)) / 2
