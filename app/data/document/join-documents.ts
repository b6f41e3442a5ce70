import Delta from 'quill-delta'
import { writeJson } from '#app/base/json.ts'
import { setJoinTexts, type Apart } from '#app/store/merge.ts'
import { documentIn, type Operation } from './document.ts'

/**
 * Joins two changes of one document: the words of both stand, at the same place the earlier first. Ours may hold what
 * theirs has seen: each change counts from the version that theirs is nearest to.
 */
export function joinDocuments({ known, ours, theirs, later = 'ours' }: Apart<Operation[]>): Operation[] {
  const bases = known.map(withoutBlank)
  const sizes = bases.map((base) => sizeOf(base.diff(withoutBlank(theirs))))
  const base = bases[sizes.lastIndexOf(Math.min(...sizes))]!
  const changes = [theirs, ours].map((document) => base.diff(withoutBlank(document)))
  const [earlier, last] = (later === 'ours' ? changes : changes.reverse()) as [Delta, Delta]
  const { ops } = base.compose(earlier).compose(earlier.transform(last, true))
  return ops.length ? (ops as Operation[]) : [{ insert: '\n' }]
}

/** What two people write on an empty page are two paragraphs, not one. */
function withoutBlank(document: Operation[]) {
  const delta = new Delta(document)
  return delta.length() === 1 && delta.ops[0]!.insert === '\n' ? new Delta() : delta
}

const sizeOf = (change: Delta) =>
  change.reduce((size, { insert, delete: removed = 0 }) => size + removed + (typeof insert === 'string' ? insert.length : insert ? 1 : 0), 0)

// A page loads this file with its first document, the database worker with the first that two people have changed.
setJoinTexts(({ known, ours, theirs, later }) => {
  const [own, others, ...before] = [ours, theirs, ...known].map(documentIn)
  if (!own?.length || !others?.length || before.includes(undefined)) return undefined
  return writeJson(joinDocuments({ known: before as Operation[][], ours: own, theirs: others, later }))
})
