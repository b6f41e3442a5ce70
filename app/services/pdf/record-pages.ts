import { appName } from '#app/base/environment.ts'
import { colours } from './colours.ts'
import { contentWidth, paper, type Pen } from './pen.ts'
import { rowsOf, type RecordText, type Row } from './record-card.ts'

const padding = 15
/** Less than this of a long card isn't worth beginning. */
const smallestPart = 120

/** The cards of the records, one below the other, on as many pages as they need. */
export function addRecordsPage(pen: Pen, records: RecordText[], userName: string) {
  const flow = new Flow(pen, `${appName} - ${userName}`)
  for (const record of records) flow.add(rowsOf(record, contentWidth - 2 * padding, pen))
  numberPages(pen)
}

class Flow {
  private readonly pen: Pen
  private readonly heading: string
  private readonly top: number
  private readonly bottom: number
  private y: number

  constructor(pen: Pen, heading: string) {
    this.pen = pen
    this.heading = heading
    this.top = paper.margin + pen.heightOf(14) + 20
    this.bottom = paper.height - paper.margin - pen.heightOf(12) - 10
    this.y = this.top
    this.turnPage()
    this.y += 20
  }

  /** A card stays whole where a page can hold it; a longer one flows on. */
  add(rows: Row[]) {
    const height = heightOf(rows)
    const isWhole = height <= this.bottom - this.top
    if (this.y + (isWhole ? height : smallestPart) > this.bottom) this.turnPage()
    for (let rest = rows; rest.length > 0; ) {
      if (rest !== rows) this.turnPage()
      rest = this.drawPart(rest)
    }
    this.y += 20
  }

  /** As much as the page has room for; answers with what is left. */
  private drawPart(rows: Row[]) {
    let count = 1
    while (count < rows.length && this.y + heightOf(rows.slice(0, count + 1)) <= this.bottom) count++
    const part = rows.slice(0, count)
    const height = heightOf(part)
    this.pen.document.lineWidth(1).roundedRect(paper.margin, this.y, contentWidth, height, 8).stroke(colours.lightPink)
    let y = this.y + padding
    for (const [index, row] of part.entries()) {
      if (index) y += row.space
      row.draw(paper.margin + padding, y)
      y += row.height
    }
    this.y += height
    return rows.slice(count)
  }

  private turnPage() {
    this.pen.document.addPage()
    this.pen.right(this.heading, paper.margin + 10, { size: 14, colour: colours.pink })
    this.y = this.top
  }
}

const heightOf = (rows: Row[]) =>
  rows.reduce((sum, { space, height }, index) => sum + (index ? space : 0) + height, 2 * padding)

/** The cover is the first page, and has no number. */
function numberPages(pen: Pen) {
  const { count } = pen.document.bufferedPageRange()
  const y = paper.height - paper.margin - pen.heightOf(12)
  for (let page = 2; page <= count; page++) {
    pen.document.switchToPage(page - 1)
    pen.right(`第 ${page} 页，共 ${count} 页`, y, { size: 12, colour: colours.footer })
  }
}
