import Delta, { Op } from 'quill-delta'
import { writeJson } from '#app/base/json.ts'
import { isSame, setJoinTexts, type Apart } from '#app/store/merge.ts'
import { changeOf, compareLines, joinLines, lineReader, type Line, type Place } from './compare-lines.ts'
import { areDocuments, documentIn, type Operation } from './document.ts'

type Joined = Omit<Line, 'text'>

/**
 * Joins two changes of one document: the words of both stand, at the same place the earlier first. Theirs may have been
 * made from an earlier version of ours: the changes count from the last one that it knows.
 */
export function joinDocuments({ known, ours, theirs, later = 'ours' }: Apart<Operation[]>): Operation[] {
  const linesOf = lineReader()
  const read = (document: Operation[]) => withoutBlank(linesOf(document))
  const [first, ...sent] = known.map(read) as [Line[], ...Line[][]]
  const [own, others] = [read(ours), read(theirs)]
  const base = sent.findLast((version) => hasSeen(others, version, first)) ?? first
  const [earlier, last] = (later === 'ours' ? [others, own] : [own, others]).map((lines) => compareLines(base, lines)) as [Place[], Place[]]
  const lines = earlier.flatMap((one, index) => {
    const other = last[index]!
    return [...one.above, ...other.above, ...joinLine(one, other)]
  })
  return lines.length ? (joinLines(lines.map(closeLine)).ops as Operation[]) : [{ insert: '\n' }]
}

/** Lines that one has joined are two again if the other has written between them, or taken the second away. */
function closeLine({ delta }: Joined, index: number, lines: Joined[]): Joined {
  const isClosed = String(delta.ops.at(-1)?.insert).endsWith('\n')
  return { delta: isClosed || lines[index + 1]?.isAppended ? delta : new Delta(delta).insert('\n') }
}

/** What two people write on an empty page are two paragraphs, not one. */
const withoutBlank = (lines: Line[]) => (lines.length === 1 && lines[0]!.text === '\n' ? [] : lines)

/** A line that one has taken away stays, but for its photos, if the other has written in it. */
function joinLine({ line, now: one }: Place, { now: other }: Place): Joined[] {
  if (!line) return []
  const isAppended = one?.isAppended || other?.isAppended
  if (one && other) return [{ delta: isSame(one.delta.ops, other.delta.ops) ? one.delta : joinWords(line, one, other), isAppended }]
  const left = one ?? other
  if (!left || left.text === line.text) return []
  const isOldPhoto = ({ insert }: Op) => typeof insert !== 'string' && line.delta.ops.some((it) => isSame(it.insert, insert))
  return [{ delta: new Delta(left.delta.filter((it) => !isOldPhoto(it))), isAppended }]
}

/** New words first: at the same place they stand before what took the place of others. */
function joinWords(line: Line, ...versions: [earlier: Line, last: Line]) {
  const changes = versions.map((now) => addedAndRest(changeOf([line], [now])))
  const steps = [0, 1].flatMap((part) => changes.map((change) => change[part]!))
  return line.delta.compose(steps.reduce((joined, step) => joined.compose(joined.transform(step, true)), new Delta()))
}

function addedAndRest({ ops }: Delta) {
  const [added, rest] = [new Delta(), new Delta()]
  for (const [index, step] of ops.entries()) {
    const isNew = step.insert !== undefined && !ops.slice(index).find(({ insert }) => insert === undefined)?.delete
    if (isNew) added.push(step)
    else rest.push(step)
    if (step.insert === undefined) added.retain(Op.length(step))
  }
  return [added, rest]
}

/** All that the version added to the first one is there, and nothing that it took away. */
function hasSeen(document: Line[], version: Line[], first: Line[]) {
  const [added, since] = [changeOf(first, version), changeOf(version, document)]
  const isWhole = sizeOf(added.compose(since)) === sizeOf(added) + sizeOf(since)
  return isWhole && sizeOf(since) <= sizeOf(changeOf(first, document))
}

/** How much a change writes and takes away. */
const sizeOf = ({ ops }: Delta) => ops.reduce((size, step) => size + (step.retain ? 0 : Op.length(step)), 0)

// A page loads this file with its first document, the database worker with the first that two people have changed.
setJoinTexts(({ known, ours, theirs, later }) => {
  const documents = [ours, theirs, ...known].map(documentIn)
  if (!areDocuments(ours, theirs) || documents.includes(undefined)) return undefined
  const [own, others, ...before] = documents as [Operation[], Operation[], ...Operation[][]]
  return writeJson(joinDocuments({ known: before, ours: own, theirs: others, later }))
})
