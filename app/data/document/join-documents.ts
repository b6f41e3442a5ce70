import diff from 'fast-diff'
import Delta, { AttributeMap, Op } from 'quill-delta'
import { writeJson } from '#app/base/json.ts'
import { isSame, setJoinTexts, type Apart } from '#app/store/merge.ts'
import { compareLines, joinLines, lineReader, shapeOf, type Line, type Place } from './compare-lines.ts'
import { areDocuments, documentIn, type Operation } from './document.ts'
import { foldFigures, isFigure, unfoldFigures } from './figures.ts'

/** Forms in which several people write take it from here: with this file it joins their words, too. */
export { joinValues } from '#app/store/merge.ts'

type Joined = Omit<Line, 'text'>

/** Whose words stay in the line of an open text where both have gone on with it. */
type Staying = 'earlier' | 'last'

/**
 * Joins two changes of one document: the words of both stand, at the same place the earlier first. Theirs may have been
 * made from an earlier version of ours: the changes count from the last one that it knows.
 */
export function joinDocuments({ known, ours, theirs, later = 'ours', isOpen }: Apart<Operation[]>): Operation[] {
  const linesOf = lineReader()
  const read = (document: Operation[]) => withoutBlank(linesOf(foldFigures(document)))
  const [first, ...sent] = known.map(read) as [Line[], ...Line[][]]
  const [own, others] = [read(ours), read(theirs)]
  // Who has seen a version has nothing to get from it.
  const hasSeen = (version: Line[]) => isSame(joinChanges(first, version, others).ops, joinLines(others).ops)
  const base = sent.findLast(hasSeen) ?? first
  // Theirs: whoever wrote it may have had no answer yet, and would take it for another one's words in a line of its own.
  const stays = isOpen ? (later === 'ours' ? 'earlier' : 'last') : undefined
  const joined = later === 'ours' ? joinChanges(base, others, own, stays) : joinChanges(base, own, others, stays)
  return joined.length() ? unfoldFigures(joined) : [{ insert: '\n' }]
}

function joinChanges(base: Line[], earlier: Line[], last: Line[], stays?: Staying) {
  const [own, others] = [earlier, last].map((lines) => compareLines(base, lines)) as [Place[], Place[]]
  const lines = own.flatMap((one, index) => {
    const other = others[index]!
    return [...joinNew(one.above, other.above, Boolean(stays)), ...joinLine(one, other, stays)]
  })
  return joinLines(lines.map(closeLine))
}

/** What both have written stands once, in the longer wording. In an open text a few letters may be the beginning of another line: there they stand beside a longer one. */
function joinNew(own: Line[], others: Line[], isOpen: boolean) {
  const holds = ({ text }: Line, part: string) => (isOpen && part && part.length < 8 ? text.trimEnd() === part : text.includes(part))
  const isNotIn = (lines: Line[]) => (line: Line) => !lines.some((other) => holds(other, line.text.trimEnd()))
  const left = own.filter(isNotIn(others))
  return [...left, ...others.filter(isNotIn(left))]
}

/** Lines that one has joined are two again if the other has written between them, or taken the second away. */
function closeLine({ delta }: Joined, index: number, lines: Joined[]): Joined {
  const isClosed = String(delta.ops.at(-1)?.insert).endsWith('\n')
  return { delta: isClosed || lines[index + 1]?.isAppended ? delta : new Delta(delta).insert('\n') }
}

/** What two people write on an empty page are two paragraphs, not one. */
const withoutBlank = (lines: Line[]) => (lines.length === 1 && lines[0]!.text === '\n' ? [] : lines)

/** A line that one has taken away stays, but for its photos, if the other has written in it. */
function joinLine({ line, now: one }: Place, { now: other }: Place, stays?: Staying): Joined[] {
  if (!line) return []
  const isAppended = one?.isAppended || other?.isAppended
  if (one && other) {
    const isEqual = isSame(one.delta.ops, other.delta.ops)
    return [{ delta: isEqual ? one.delta : joinWords(line, one, other, stays), isAppended }]
  }
  const left = one ?? other
  if (!left || left.text === line.text) return []
  const isOldPhoto = (step: Op) =>
    typeof step.insert !== 'string' && !isFigure(step) && line.delta.ops.some(({ insert }) => isSame(insert, step.insert))
  return [{ delta: new Delta(left.delta.filter((it) => !isOldPhoto(it))), isAppended }]
}

/** What became of a letter, and what is new before it. */
interface Letter {
  now?: Op
  added: Op[]
}

/** The letters that both have left, as the one who changed them made them, and the new ones of both. */
function joinWords(line: Line, earlier: Line, last: Line, stays?: Staying) {
  const [letters, own, others] = [lettersOf(line), followLetters(line, earlier), followLetters(line, last)]
  const joined = own.flatMap((one, index) => {
    const other = others[index]!
    const letter = one.now && other.now ? [joinLetter(letters[index]!, one.now, other.now)] : []
    const isEnd = index === letters.length - 1
    return [...joinAdded(one, other, stays && isEnd ? letter : [], stays), ...letter]
  })
  return joined.reduce((delta, { insert, attributes }) => delta.insert(insert!, attributes), new Delta())
}

const lettersOf = ({ delta }: Line) =>
  delta.ops.flatMap(({ insert, attributes }) =>
    (typeof insert === 'string' ? insert.split('') : [insert]).map((letter): Op => ({ insert: letter, attributes })))

/** The last one is the end of the line. */
function followLetters(line: Line, now: Line): Letter[] {
  const letters = lettersOf(now)
  const places = [...lettersOf(line), undefined].map((): Letter => ({ added: [] }))
  // What takes the place of other letters stands before them.
  let [at, start] = [0, 0]
  for (const [kind, { length }] of diff(shapeOf(line), shapeOf(now))) {
    if (kind === diff.INSERT) places[start]!.added = letters.splice(0, length)
    else at += length
    if (kind === diff.EQUAL) for (start = at - length; start < at; start++) places[start]!.now = letters.shift()
  }
  return places
}

/** Of two corrections of one figure the later stands. */
const joinLetter = (old: Op, one: Op, other: Op): Op => ({
  insert: isSame(other.insert, old.insert) ? one.insert : other.insert,
  attributes: AttributeMap.compose(one.attributes, AttributeMap.diff(old.attributes, other.attributes)),
})

/** What is new stands before what took the place of others; what both have written stands once. */
function joinAdded(one: Letter, other: Letter, between: Op[], stays?: Staying) {
  const [own, others] = [one.added, other.added]
  const both = Math.min(own.length, others.length)
  if (isSameWording(own.slice(0, both), others.slice(0, both))) return [...others, ...own.slice(both)]
  const isOwnFirst = between.length ? stays === 'earlier' : one.now || !other.now
  return isOwnFirst ? [...own, ...between, ...others] : [...others, ...between, ...own]
}

/** Who goes on with one sentence in the same words means the same, with whatever figures; behind a comma it may be another thing. */
function isSameWording(own: Op[], others: Op[]) {
  const [first] = own
  const isSentence = first && (isFigure(first) || /\p{L}/u.test(String(first.insert)))
  return own.every((step, index) => isSame(step, others[index]) || (isSentence && isFigure(step) && isFigure(others[index]!)))
}

// A page loads this file with its first document, the database worker with the first that two people have changed.
setJoinTexts(({ known, ours, theirs, later, isOpen }) => {
  const documents = [ours, theirs, ...known].map(documentIn)
  if (!areDocuments(ours, theirs) || documents.includes(undefined)) return undefined
  const [own, others, ...before] = documents as [Operation[], Operation[], ...Operation[][]]
  return writeJson(joinDocuments({ known: before, ours: own, theirs: others, later, isOpen }))
})
