import { clamp } from '#app/base/numbers.ts'
import type { Drawing } from './letters.ts'

/** In pixels: sharp on paper, where letters are much smaller. */
const size = 96
/** One letter may have thousands of marks: a line shows what it has room for. */
const widest = 30 * size
const ascent = 1.1
const height = 1.4
/** Other fonts may have emojis, too, but only their outlines. */
const font = `${size}px 'Apple Color Emoji', 'Noto Color Emoji', 'Segoe UI Emoji', sans-serif`

/** With the phone's own fonts, which have emojis. */
export async function drawLetter(letter: string): Promise<Drawing> {
  const ruler = new OffscreenCanvas(1, 1).getContext('2d')!
  ruler.font = font
  const width = clamp(Math.ceil(ruler.measureText(letter).width), 1, widest)
  const canvas = new OffscreenCanvas(width, size * height)
  const brush = canvas.getContext('2d')!
  brush.font = font
  brush.fillText(letter, 0, size * ascent)
  const png = new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())
  return { png, width: width / size, height, ascent }
}
