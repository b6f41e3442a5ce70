import type { Font } from 'fontkit/core'
import PDFDocument from 'pdfkit'
import { addCoverPage, type Cover } from './cover.ts'
import { type DrawLetter, Letters } from './letters.ts'
import { Pen, paper } from './pen.ts'
import type { RecordText } from './record-card.ts'
import { addRecordsPage } from './record-pages.ts'

export interface Content extends Cover {
  records: RecordText[]
}

/** A cover and the records, in their order. Only those letters of the font that are used come into the document. */
export async function createPdf(content: Content, font: Font, drawLetter: DrawLetter) {
  const letters = new Letters(font)
  const texts = content.records.flatMap(({ say, keywords }) => [say, ...keywords])
  await letters.drawMissing([content.userName, ...texts], drawLetter)
  const document = new PDFDocument({
    size: [paper.width, paper.height],
    margin: 0,
    autoFirstPage: false,
    // The pages are counted before they are numbered.
    bufferPages: true,
    font: font as unknown as string,
  })
  const parts: Uint8Array<ArrayBuffer>[] = []
  document.on('data', (part) => parts.push(part))
  const isWritten = new Promise((resolve, reject) => document.on('end', resolve).on('error', reject))
  const pen = new Pen(document, letters)
  addCoverPage(document, pen, content)
  addRecordsPage(pen, content.records, content.userName)
  document.end()
  await isWritten
  return new Blob(parts, { type: 'application/pdf' })
}
