/*
 * Draws the first page of the PDF from top to bottom: a coloured ground, the round logo, the names
 * with the date, and a QR code with a caption. The heights come from the paper's size, and each
 * block is centred in its own share of the page. Later steps paint over earlier ones, so the
 * ground has to come first.
 */
import { encode } from 'uqr'
import { appName } from '#app/base/environment.ts'
import { colours } from './colours.ts'
import { contentWidth, paper, type Pen } from './pen.ts'

export interface Cover {
  userName: string
  /** As it is written on the page. */
  date: string
  /** A square picture, of which a circle is seen. */
  logo: Uint8Array
  /** Leads to where others get the app. */
  address: string
}

const white = 'white'
const middle = paper.width / 2
const bandTop = paper.margin + 40
const bandHeight = paper.height / 5
/**
 * What remains between the band of the logo and the bottom margin: five eighths go to the names,
 * the rest to the code.
 */
const below = paper.height - paper.margin - bandTop - bandHeight
const namesHeight = (below * 5) / 8

export function addCoverPage(document: PDFKit.PDFDocument, pen: Pen, cover: Cover) {
  document.addPage()
  paint(document)
  drawLogo(document, cover.logo)
  const namesTop = bandTop + bandHeight
  writeNames(document, pen, cover, namesTop)
  drawCode(document, pen, cover.address, namesTop + namesHeight)
}

function paint(document: PDFKit.PDFDocument) {
  const { margin, width, height } = paper
  const ground = document.linearGradient(margin, margin, width - margin, height - margin)
  ground.stop(0, colours.pink).stop(1, colours.lightPink)
  document.rect(margin, margin, contentWidth, height - 2 * margin).fill(ground)
}

function drawLogo(document: PDFKit.PDFDocument, logo: Uint8Array) {
  const y = bandTop + bandHeight / 2
  document.circle(middle, y, 60).fill(white)
  // The clip would cut off everything drawn later, so restore has to follow the picture.
  document.save().circle(middle, y, 60).clip()
  document.image(logo as Buffer, middle - 60, y - 60, { width: 120 }).restore()
}

function writeNames(document: PDFKit.PDFDocument, pen: Pen, { userName, date }: Cover, top: number) {
  // Lines and the gaps below them take turns, from the app's name to the date; the user's name has
  // 10 above and below it for its box.
  const heights = [pen.heightOf(40), 15, pen.heightOf(20), 40, pen.heightOf(24) + 20, 20, pen.heightOf(16)]
  let y = top + (namesHeight - heights.reduce((sum, height) => sum + height)) / 2
  // Removes a line and its gap and moves y past both, so heights[0] is then the height of the line
  // at y.
  const next = () => (y += heights.shift()! + heights.shift()!)
  pen.centre(appName, y, { size: 40, colour: white })
  pen.centre('记录碎碎念日常', next(), { size: 20, colour: white })
  next()
  const width = pen.widthOf(userName, 24) + 40
  // The opacity stays set in the document, so it goes back to 1 before the name is written.
  document.roundedRect(middle - width / 2, y, width, heights[0]!, 10).fillOpacity(0.3).fill(white).fillOpacity(1)
  pen.centre(userName, y + 10, { size: 24, colour: 'black' })
  pen.centre(`导出日期：${date}`, next(), { size: 16, colour: white })
}

function drawCode(document: PDFKit.PDFDocument, pen: Pen, address: string, top: number) {
  // The block is 130 plus the caption's height: a card of 120, a gap of 10 and the text.
  const y = top + (paper.height - paper.margin - top - 130 - pen.heightOf(14)) / 2
  document.roundedRect(middle - 60, y, 120, 120, 8).fill(white)
  const { data, size } = encode(address, { ecc: 'M', border: 0 })
  // The code is 100 wide whatever its size, so 25 cells would be 4 each. The card leaves 10 of
  // white around it, in place of the encoder's border.
  const square = 100 / size
  for (const [row, cells] of data.entries())
    for (const [column, isDark] of cells.entries())
      if (isDark) document.rect(middle - 50 + column * square, y + 10 + row * square, square, square)
  // The dark cells have only been gathered into one path until here; this paints them all at once.
  document.fill('black')
  pen.centre(`扫码下载${appName}App`, y + 130, { size: 14, colour: white })
}
