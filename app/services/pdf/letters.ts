import type { Font } from 'fontkit/core'
import { LineBreaker } from 'linebreak'

/** A letter as the phone draws it. Widths are for a font of the size 1. */
export interface Drawing {
  png: Uint8Array
  width: number
  height: number
  /** From its top to the line on which letters stand. */
  ascent: number
}

/** Draws a letter that the font of the document lacks. */
export type DrawLetter = (letter: string) => Promise<Drawing>

export interface Piece {
  text: string
  width: number
  drawing?: Drawing
}

/** What no line ends within: a word, or a Chinese character with its punctuation. */
export interface Word {
  pieces: Piece[]
  width: number
  /** Full lines grow behind it. Parts of an address don't move apart. */
  isLoose: boolean
}

export interface Line {
  words: Word[]
  /** Without the spaces at its end, which may hang over the edge. */
  width: number
  /** The last one of its paragraph. */
  isLast: boolean
}

const graphemes = new Intl.Segmenter('zh', { granularity: 'grapheme' })
const fromTheRight = /^[\p{Script=Arabic}\p{Script=Hebrew}]/u

/** Words that are read from the right are one letter: only together do their parts have their shape and order. */
function lettersOf(text: string) {
  const letters: string[] = []
  for (const { segment } of graphemes.segment(text))
    if (fromTheRight.test(segment) && fromTheRight.test(letters.at(-1) ?? '')) letters.push(letters.pop() + segment)
    else letters.push(segment)
  return letters
}

const isTurned = ({ pieces }: Word) => fromTheRight.test(pieces[0]?.text ?? '')

/** Several of them in a row begin on the right, too. */
function inReadingOrder(words: Word[]) {
  const runs: Word[][] = []
  for (const word of words) {
    const run = runs.at(-1)
    if (run && isTurned(run[0]!) === isTurned(word)) run.push(word)
    else runs.push([word])
  }
  return runs.flatMap((run) => (isTurned(run[0]!) ? turn(run) : run))
}

/** The gaps between them turn, too; the one behind the last word stays behind them all. */
function turn(words: Word[]): Word[] {
  const parts = words.flatMap(({ pieces }) =>
    pieces.map((piece) => ({ pieces: [piece], width: piece.width, isLoose: !piece.drawing })),
  )
  const behind = parts.at(-1)!.isLoose ? parts.splice(-1) : []
  return [...parts.reverse(), ...behind]
}

/** Measures texts, and breaks them into lines. */
export class Letters {
  private readonly font: Font
  private readonly drawings = new Map<string, Drawing>()
  private readonly widths = new Map<string, number>()

  /** From the top of a line to the feet of its letters, and to the next line; for a font of the size 1. */
  readonly ascent: number
  readonly lineHeight: number

  constructor(font: Font) {
    this.font = font
    this.ascent = font.ascent / font.unitsPerEm
    this.lineHeight = (font.ascent - font.descent) / font.unitsPerEm
  }

  /** Emojis and very rare characters come into the document as pictures. */
  async drawMissing(texts: string[], draw: DrawLetter) {
    const letters = new Set(texts.map(tidy).flatMap(lettersOf))
    for (const letter of letters) if (!this.isInFont(letter)) this.drawings.set(letter, await draw(letter))
  }

  /** Lines that fit the width, which is for a font of the size 1. */
  lines(text: string, width: number): Line[] {
    return tidy(text)
      .split('\n')
      .flatMap((paragraph) => this.wrap(paragraph, width))
  }

  private wrap(paragraph: string, width: number) {
    const lines: Line[] = []
    let words: Word[] = []
    let start = 0
    const end = (isLast: boolean) => {
      const last = words.at(-1)
      lines.push({ words: inReadingOrder(words), width: last ? start - last.width + this.visibleWidth(last) : 0, isLast })
    }
    for (const word of this.words(paragraph, width)) {
      if (words.length && start + this.visibleWidth(word) > width) {
        end(false)
        words = []
        start = 0
      }
      words.push(word)
      start += word.width
    }
    end(true)
    return lines
  }

  /** One that is wider than a line, such as an address, is taken apart. */
  private words(paragraph: string, width: number) {
    const parts = Array.from(new LineBreaker(paragraph), ({ substring }) => substring)
    return parts.flatMap((part) => {
      const word = this.word(part)
      return this.visibleWidth(word) > width ? lettersOf(part).map((letter) => this.word(letter)) : word
    })
  }

  private word(text: string): Word {
    const pieces: Piece[] = []
    for (const letter of lettersOf(text)) {
      const drawing = this.drawings.get(letter)
      const last = pieces.at(-1)
      if (drawing) pieces.push({ text: letter, width: drawing.width, drawing })
      else if (last && !last.drawing) last.text += letter
      else pieces.push({ text: letter, width: 0 })
    }
    for (const piece of pieces) if (!piece.drawing) piece.width = this.widthOf(piece.text)
    return { pieces, width: pieces.reduce((sum, piece) => sum + piece.width, 0), isLoose: !/[!-~]$/.test(text) }
  }

  private visibleWidth({ pieces, width }: Word) {
    const end = pieces.at(-1)?.text ?? ''
    return width - this.widthOf(end.slice(end.trimEnd().length))
  }

  private widthOf(text: string) {
    let width = this.widths.get(text)
    if (width === undefined) {
      width = this.font.layout(text).advanceWidth / this.font.unitsPerEm
      this.widths.set(text, width)
    }
    return width
  }

  private isInFont = (letter: string) =>
    Array.from(letter).every((character) => this.font.hasGlyphForCodePoint(character.codePointAt(0)!))
}

/** Without what has no shape of its own, which fonts show as a box. */
const tidy = (text: string) =>
  text
    .toWellFormed()
    .normalize('NFC')
    .replace(/\r\n?|[\u2028\u2029]/g, '\n')
    .replace(/\t/g, '  ')
    .replace(/[^\P{Cc}\n]|[\u200b\u200e\u200f\u202a-\u202e\u2060-\u2069\ufeff]/gu, '')
