import diff, { type Diff } from 'fast-diff'
import Delta from 'quill-delta'
import { writeJson } from '#app/base/json.ts'
import type { Operation } from './document.ts'

/** With its line break. In the text each embed is a letter, equal ones the same. */
export interface Line {
  delta: Delta
  text: string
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

/** A line that is much like one that was there is that one, edited. All others are new, or gone. */
export function compareLines(before: Line[], after: Line[]): Place[] {
  const letterOf = letters()
  const [old, now] = [before, after].map((lines) => lines.map(({ text }) => letterOf(text)).join('')) as [string, string]
  const places: Place[] = [...before, undefined].map((line) => ({ line, above: [] }))
  const rest = [...after]
  // Of the lines from `at` to `end` nothing is found yet.
  let [at, end] = [0, 0]
  for (const [kind, { length }] of diff(old, now)) {
    if (kind === diff.DELETE) end += length
    else for (const line of rest.splice(0, length)) {
      const isIt = (place: Place, index: number) => index >= at && index < end && areAlike(place.line!, line)
      const found = kind === diff.EQUAL ? end : places.findIndex(isIt)
      const [last, { above }] = [places[at - 1], places[at]!]
      if (found < 0 && last?.now && !above.length && isPartOf(last, line)) last.now = joined(last.now, line)
      else if (found < 0) above.push(line)
      else {
        places[found]!.now = line
        at = found + 1
        end = Math.max(at, end)
      }
    }
  }
  return places
}

/** A line that was broken in two is still one. */
const isPartOf = ({ line, now }: Place, { text }: Line) => text.length > 2 && line!.text.endsWith(text) && !now!.text.endsWith(text)

const joined = (one: Line, other: Line): Line => ({ delta: one.delta.concat(other.delta), text: one.text + other.text })

/** Most letters of the shorter one stand in the other, too, in the same order. */
function areAlike({ text: one }: Line, { text: other }: Line) {
  const shared = diff(one, other).reduce((sum, [kind, { length }]) => (kind === diff.EQUAL ? sum + length : sum), 0)
  return (shared - 1) * 3 > (Math.min(one.length, other.length) - 1) * 2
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
