import diff, { type Diff } from 'fast-diff'
import Delta, { Op } from 'quill-delta'
import { writeJson } from '#app/base/json.ts'
import type { Operation } from './document.ts'
import { isFigure } from './figures.ts'
import { findEdited } from './find-edited.ts'

/** With its line break. In the text each embed is a letter, equal ones the same. */
export interface Line {
  delta: Delta
  text: string
  /** It was a line of its own, and goes on with the one before now. */
  isAppended?: boolean
}

/** A line that was there, what became of it, and the new lines above it. The last place is the end of the document. */
export interface Place {
  line?: Line
  now?: Line
  above: Line[]
}

/** Reads documents that are to be compared with each other. */
export function lineReader() {
  const letterOf = letters()
  return (document: Operation[]) => {
    const lines: Line[] = []
    new Delta(document).eachLine((words, attributes) => {
      const delta = words.insert('\n', attributes)
      const text = delta.map(({ insert }) => (typeof insert === 'string' ? insert : letterOf(writeJson(insert)))).join('')
      lines.push({ delta, text })
    })
    return lines
  }
}

/** Gives each text a letter of its own. */
function letters() {
  const known = new Map<string, string>()
  return (text: string) => known.get(text) ?? known.set(text, String.fromCharCode(0xe000 + known.size)).get(text)!
}

/** The line's text with one and the same letter for all figures. */
export function shapeOf({ delta, text }: Line) {
  let end = 0
  const pieces = delta.map((step) => {
    end += Op.length(step)
    return isFigure(step) ? '0' : text.slice(end - Op.length(step), end)
  })
  return pieces.join('')
}

/** A line that is much like one that was there is that one, edited. All others are new, or gone. */
export function compareLines(before: Line[], after: Line[]): Place[] {
  const letterOf = letters()
  const [old, now] = [before, after].map((lines) => lines.map(({ text }) => letterOf(text)).join('')) as [string, string]
  const places: Place[] = [...before, undefined].map((line) => ({ line, above: [] }))
  const rest = [...after]
  // Of the lines from `at` to `end` nothing is found yet.
  let [at, end] = [0, 0]
  for (const [kind, { length }] of diff(old, now)) {
    if (kind === diff.INSERT) place(rest.splice(0, length), places.slice(at, end + 1))
    else end += length
    if (kind === diff.EQUAL) for (at = end - length; at < end; at++) places[at]!.now = rest.shift()
  }
  return places
}

const looksOf = (line: Line) => ({ text: line.text, shape: shapeOf(line) })

/** The last place is behind all that these lines can have been. */
function place(lines: Line[], places: Place[]) {
  const before = places.slice(0, -1).map(({ line }) => line!)
  const now = breakAgain(joinAgain(lines, before), before)
  const edited = findEdited(before.map(looksOf), now.map(looksOf))
  let next = 0
  for (const [index, line] of now.entries()) {
    const found = edited.indexOf(index)
    if (found < 0) places[next]!.above.push(line)
    else places[found]!.now = line
    next = Math.max(next, found + 1)
  }
}

/** A line that was broken in several is still one, with what was written between them. */
function joinAgain(lines: Line[], before: Line[]) {
  const now = [...lines]
  for (const line of before) {
    const parts = partsOf(line, now)
    const [first, last] = [parts[0]?.index ?? 0, parts.at(-1)?.index ?? 0]
    if (first < last) now.splice(first, 0, now.splice(first, last - first + 1).reduce(joined))
  }
  return now
}

const joined = (one: Line, other: Line): Line => ({ delta: one.delta.concat(other.delta), text: one.text + other.text })

/** Lines that became one are still several. */
const breakAgain = (lines: Line[], before: Line[]) =>
  lines.flatMap((line) => {
    const starts = [0, ...partsOf(line, before).slice(1).map(({ start }) => start)]
    return starts.map((start, index): Line => {
      const range = [start, starts[index + 1]] as const
      return { delta: line.delta.slice(...range), text: line.text.slice(...range), isAppended: index > 0 }
    })
  })

/** Which lines' words stand in this one, one behind the other, and where. */
function partsOf({ text: whole }: Line, lines: Line[]) {
  let end = 0
  return lines.flatMap(({ text }, index) => {
    const start = text.length > 2 ? whole.indexOf(text.slice(0, -1), end) : -1
    if (start < 0) return []
    end = start + text.length - 1
    return [{ index, start }]
  })
}

/** What makes one of the other. */
export function changeOf(before: Line[], after: Line[]): Delta {
  const [old, now] = [joinLines(before), joinLines(after)]
  const steps = compareLines(before, after).flatMap(({ line, now, above }) => [
    ...above.map(({ text }): Diff => [diff.INSERT, text]),
    ...diff(line?.text ?? '', now?.text ?? ''),
  ])
  let [change, at] = [new Delta(), 0]
  for (const [kind, { length }] of steps) {
    if (kind === diff.DELETE) change.delete(length)
    else if (kind === diff.EQUAL) change.retain(length)
    else change = change.concat(now.slice(at, at + length))
    if (kind !== diff.DELETE) at += length
  }
  return change.compose(old.compose(change).diff(now))
}

export const joinLines = (lines: Pick<Line, 'delta'>[]) =>
  lines.reduce((document, { delta }) => document.concat(delta), new Delta())
