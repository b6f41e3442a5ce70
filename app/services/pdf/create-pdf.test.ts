import { readFile } from 'node:fs/promises'
import { create, type Font } from 'fontkit'
import PDFDocument from 'pdfkit'
import { afterEach, expect, test, vi } from 'vitest'
import { createPdf } from './create-pdf.ts'
import { Letters } from './letters.ts'
import { paper } from './pen.ts'

const font = create(await readFile('public/assets/fonts/NotoSansSC-Regular.ttf')) as Font
const logo = new Uint8Array(await readFile('public/assets/app/icon-192.png'))
const cover = { userName: '林知夏', date: '2027年01月02日', logo, address: 'http://here' }
const date = '2027-01-01 17:42:33'

afterEach(() => vi.restoreAllMocks())

/** What is written on each page, with the place of each word; what the font lacks becomes a picture. */
async function pagesOf(records: { say: string; keywords?: string[] }[]) {
  const pages: { text: string; x: number; y: number }[][] = []
  // Taken before the spies replace them, so that the spies can call the real methods.
  const { addPage, switchToPage, text } = PDFDocument.prototype
  // The index of the page being written to. Adding a page moves it, and so does switching back to
  // an earlier one, as for footers that need the total count.
  let page = -1
  vi.spyOn(PDFDocument.prototype, 'addPage').mockImplementation(function (this: PDFKit.PDFDocument) {
    page = pages.push([]) - 1
    return addPage.call(this)
  })
  vi.spyOn(PDFDocument.prototype, 'switchToPage').mockImplementation(function (this: PDFKit.PDFDocument, next: any) {
    page = next
    return switchToPage.call(this, next)
  })
  vi.spyOn(PDFDocument.prototype, 'text').mockImplementation(function (this: PDFKit.PDFDocument, ...given: any[]) {
    const [word, x, y] = given
    pages[page]!.push({ text: word, x, y })
    return (text as any).apply(this, given)
  })
  const drawn: string[] = []
  const draw = async (letter: string) => {
    drawn.push(letter)
    return { png: logo, width: 1, height: 1, ascent: 1 }
  }
  // The record is spread last, so its own keywords replace the empty default.
  const pdf = await createPdf({ ...cover, records: records.map((record) => ({ date, keywords: [], ...record })) }, font, draw)
  expect(await pdf.slice(0, 5).text()).toBe('%PDF-')
  return { pages, drawn, textOf: (page: number) => pages[page]!.map(({ text }) => text).join('') }
}

// The record without text still shows its date.
test('three short records stand on one page behind the cover, with their keywords', async () => {
  const { pages, textOf } = await pagesOf([{ say: '下雨了' }, { say: '晴', keywords: ['江边', '风筝'] }, { say: '' }])
  expect(pages).toHaveLength(2)
  expect(textOf(1)).toBe(`叶叶手记 - 林知夏${date}下雨了${date}晴#江边#风筝${date}第 2 页，共 2 页`)
})

test('a record that is longer than a page flows on, whole and within the margins', async () => {
  const say = Array.from({ length: 150 }, (_, index) => `第${index}天，走到 the river，又走回来。`).join('\n')
  const { pages, textOf } = await pagesOf([{ say: '前一条' }, { say }, { say: '后一条' }])
  expect(pages.length).toBeGreaterThan(5)
  // Takes header and footer off each page, so that the joined rest can be compared with the
  // records. Page 0 is the cover, hence the index plus one.
  const body = pages.slice(1).map((_, index) => textOf(index + 1).replace(/^叶叶手记 - 林知夏|第 \d+ 页，共 \d+ 页$/g, ''))
  // Only the line breaks vanish; spaces have to be written even where a line wraps.
  expect(body.join('')).toBe(`${date}前一条${date}${say.replaceAll('\n', '')}${date}后一条`)
  for (const { x, y } of pages.flat()) {
    expect(Math.min(x, y)).toBeGreaterThanOrEqual(paper.margin)
    expect(y).toBeLessThan(paper.height - paper.margin)
  }
})

test('emojis and characters that the font lacks are drawn, each once; what has no shape is left out', async () => {
  const { textOf, drawn } = await pagesOf([{ say: '笑了😄\u200b，全家👨‍👩‍👧都笑😄\u0007，吃𰻝面\ud83d' }])
  // The second 😄 isn't drawn again, the family is a single letter, and half a surrogate pair
  // becomes the replacement character. The zero-width space and the control character are left
  // out.
  expect(drawn).toEqual(['😄', '👨‍👩‍👧', '𰻝', '\ufffd'])
  expect(textOf(1)).toContain('笑了，全家都笑，吃面')
})

test('words that are read from the right stand in their order, each with its gap', async () => {
  const letters = new Letters(font)
  const text = '奶奶说 שלום עולם טוב 再见'
  await letters.drawMissing([text], async () => ({ png: logo, width: 2, height: 1, ascent: 1 }))
  // With endless width nothing wraps, so the whole text is one line.
  const [line] = letters.lines(text, Infinity)
  const pieces = line!.words.flatMap((word) => word.pieces.map((piece) => piece.text))
  // Pieces are listed from left to right: the three Hebrew words appear in reverse, while the
  // letters within each keep their reading order.
  expect(pieces).toEqual(['奶', '奶', '说 ', 'טוב', ' ', 'עולם', ' ', 'שלום', ' ', '再', '见'])
})
