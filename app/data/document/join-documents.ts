import Delta, { Op } from 'quill-delta'
import { writeJson } from '#app/base/json.ts'
import { setJoinTexts, type Apart } from '#app/store/merge.ts'
import { areDocuments, documentIn, type Operation } from './document.ts'

/**
 * Joins two changes of one document: the words of both stand, at the same place the earlier first. Theirs may have been
 * made from an earlier version of ours: the changes count from the last one that it knows.
 */
export function joinDocuments({ known, ours, theirs, later = 'ours' }: Apart<Operation[]>): Operation[] {
  const [first, ...sent] = known.map(withoutBlank) as [Delta, ...Delta[]]
  const others = withoutBlank(theirs)
  const base = sent.findLast((version) => hasSeen(others, version, first)) ?? first
  const changes = [base.diff(others), base.diff(withoutBlank(ours))]
  const [earlier, last] = (later === 'ours' ? changes : changes.reverse()) as [Delta, Delta]
  const { ops } = base.compose(earlier).compose(earlier.transform(last, true))
  return ops.length ? (ops as Operation[]) : [{ insert: '\n' }]
}

/** What two people write on an empty page are two paragraphs, not one. */
function withoutBlank(document: Operation[]) {
  const delta = new Delta(document)
  return delta.length() === 1 && delta.ops[0]!.insert === '\n' ? new Delta() : delta
}

/** All that the version added to the first one is there, and nothing that it took away. */
function hasSeen(document: Delta, version: Delta, first: Delta) {
  const [added, since] = [first.diff(version), version.diff(document)]
  const isWhole = sizeOf(added.compose(since)) === sizeOf(added) + sizeOf(since)
  return isWhole && sizeOf(since) <= sizeOf(first.diff(document))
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
