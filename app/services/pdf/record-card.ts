/*
 * Breaks one record into rows: the lines of its date, those of its text, then its keywords as
 * chips. Rows are measured up front and drawn only when given a place, so the pages can decide
 * from space and height where a card is split before its rows are drawn.
 */
import { colours } from './colours.ts'
import type { Line } from './letters.ts'
import type { Pen } from './pen.ts'

export interface RecordText {
  /** Down to the second. */
  date: string
  say: string
  keywords: string[]
}

/** What stands side by side in a card. Pages break between rows. */
export interface Row {
  /** Above it, unless it is the first on its page. */
  space: number
  height: number
  draw(x: number, y: number): void
}

interface Chip {
  lines: Line[]
  width: number
  height: number
}

const chipSize = 10

export function rowsOf({ date, say, keywords }: RecordText, width: number, pen: Pen): Row[] {
  const size = 14
  const row = (line: Line, colour: string, space: number): Row => ({
    space,
    height: pen.heightOf(size),
    draw: (x, y) => pen.write(line, { x, y, size, colour, spread: line.isLast ? undefined : width }),
  })
  const dateRows = pen.linesOf(date, size, width).map((line) => row(line, colours.date, 0))
  // Even an empty text makes one line, so without this test a record without words would get a
  // blank row.
  const textRows = say ? pen.linesOf(say, size, width).map((line, index) => row(line, 'black', index ? 0 : 10)) : []
  return [...dateRows, ...textRows, ...chipRows(keywords, width, pen)]
}

function chipRows(keywords: string[], width: number, pen: Pen) {
  const rows: Chip[][] = []
  // No room at first, so the first chip opens a row. At a width of 450, chips of 200, 200 and 100
  // leave 245, then 40: the third begins a new row.
  let free = 0
  for (const keyword of keywords) {
    const chip = chipOf(keyword, width, pen)
    if (chip.width > free) {
      rows.push([])
      free = width
    }
    rows.at(-1)!.push(chip)
    free -= chip.width + 5
  }
  return rows.map((chips, index): Row => ({
    space: index ? 5 : 10,
    height: Math.max(...chips.map(({ height }) => height)),
    draw: (x, y) => drawChips(chips, x, y, pen),
  }))
}

function chipOf(keyword: string, width: number, pen: Pen): Chip {
  // The 16 are the padding on both sides, 8 each; a keyword too long for the row wraps within its
  // chip.
  const lines = pen.linesOf(`#${keyword}`, chipSize, width - 16)
  const longest = Math.max(...lines.map((line) => line.width))
  return { lines, width: longest * chipSize + 16, height: lines.length * pen.heightOf(chipSize) + 6 }
}

function drawChips(chips: Chip[], x: number, y: number, pen: Pen) {
  for (const { lines, width, height } of chips) {
    pen.document.roundedRect(x, y, width, height, Math.min(12, height / 2)).fill(colours.lightPink)
    for (const [index, line] of lines.entries())
      pen.write(line, { x: x + 8, y: y + 3 + index * pen.heightOf(chipSize), size: chipSize, colour: 'white' })
    x += width + 5
  }
}
