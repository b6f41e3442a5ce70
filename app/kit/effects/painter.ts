export interface Size {
  width: number
  height: number
}

/** Draws on an empty canvas, in the page's pixels. */
export interface Painter {
  /** `frames` sixtieths of a second after the last picture; none for the first one, and where nothing moves. */
  paint(canvas: CanvasRenderingContext2D, size: Size, frames: number): void
}

/** What leaves on one side comes back on the other. */
export const wrap = (value: number, length: number) => ((value % length) + length) % length

/** Softly from 0 to 1 in one period, and back in the next. */
export const swing = (periods: number) => (1 - Math.cos(Math.PI * periods)) / 2
