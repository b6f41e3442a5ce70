import type { Drawing, Letters, Line } from './letters.ts'

export const paper = { width: 595.28, height: 841.89, margin: 56.69 }
export const contentWidth = paper.width - 2 * paper.margin

interface Style {
  size: number
  colour: string
}

interface Place extends Style {
  x: number
  y: number
  /** Its words are spread over this width. */
  spread?: number
}

/** Writes lines, with their emojis, on the page that is open. */
export class Pen {
  readonly letters: Letters
  readonly document: PDFKit.PDFDocument
  private readonly images = new Map<Drawing, PDFKit.Mixins.ImageSrc>()

  constructor(document: PDFKit.PDFDocument, letters: Letters) {
    this.document = document
    this.letters = letters
  }

  heightOf = (size: number) => size * this.letters.lineHeight

  linesOf = (text: string, size: number, width: number) => this.letters.lines(text, width / size)

  write({ words, width }: Line, { x, y, size, colour, spread }: Place) {
    const looseWords = words.slice(0, -1).filter(({ isLoose }) => isLoose).length
    const gap = spread && looseWords ? (spread - width * size) / looseWords : 0
    this.document.fontSize(size).fillColor(colour)
    for (const { pieces, isLoose } of words) {
      for (const piece of pieces) {
        if (piece.drawing) this.draw(piece.drawing, x, y + this.letters.ascent * size, size)
        else this.document.text(piece.text, x, y, { lineBreak: false })
        x += piece.width * size
      }
      if (isLoose) x += gap
    }
  }

  /** One line in the middle, smaller where it would be too long. */
  centre(text: string, y: number, style: Style) {
    const line = this.lineOf(text)
    const size = this.fittingSize(line, style.size)
    const lowered = (this.heightOf(style.size) - this.heightOf(size)) / 2
    this.write(line, { ...style, size, x: (paper.width - line.width * size) / 2, y: y + lowered })
  }

  /** How wide `centre` would write it. */
  widthOf(text: string, size: number) {
    const line = this.lineOf(text)
    return line.width * this.fittingSize(line, size)
  }

  /** One line that ends at the edge of the content. */
  right(text: string, y: number, style: Style) {
    const line = this.lineOf(text)
    const size = this.fittingSize(line, style.size)
    this.write(line, { ...style, size, x: paper.width - paper.margin - line.width * size, y })
  }

  private lineOf = (text: string) => this.letters.lines(text.replaceAll('\n', ' '), Infinity)[0]!

  private fittingSize = ({ width }: Line, size: number) => Math.min(size, (contentWidth - 40) / width)

  private draw(drawing: Drawing, x: number, baseline: number, size: number) {
    const image = this.images.get(drawing) ?? open(this.document, drawing.png)
    this.images.set(drawing, image)
    const { width, ascent, height } = drawing
    this.document.image(image, x, baseline - ascent * size, { width: width * size, height: height * size })
  }
}

/** An image that is opened once is stored once, however often it is drawn. */
const open = (document: PDFKit.PDFDocument, png: Uint8Array) =>
  (document as unknown as { openImage(bytes: Uint8Array): PDFKit.Mixins.ImageSrc }).openImage(png)
