import { TextSelection, type Transaction } from 'prosemirror-state'
import { ReplaceStep } from 'prosemirror-transform'
import Delta, { Op } from 'quill-delta'
import { toDelta, toPage, toPosition } from './codec.ts'

/** From one place in a document to another. Every letter, embed and line break counts as one. */
export interface Range {
  start: number
  end: number
}

export function selectIn(transaction: Transaction, { start, end }: Range) {
  const { doc } = transaction
  return transaction.setSelection(TextSelection.create(doc, toPosition(doc, start), toPosition(doc, end)))
}

/** Each step of a change for itself, so that what stands between two isn't touched. */
function* stepsOf({ ops }: Delta) {
  let offset = 0
  for (const step of ops) {
    if (!step.retain || step.attributes) yield new Delta().retain(offset).push(step)
    if (!step.delete) offset += Op.length(step)
  }
}

export function changePage(transaction: Transaction, change: Delta) {
  for (const step of stepsOf(change)) changeOnce(transaction, step)
  return transaction
}

function changeOnce(transaction: Transaction, change: Delta) {
  const { doc } = transaction
  const next = toPage(toDelta(doc).compose(change))
  const start = doc.content.findDiffStart(next.content)
  if (start === null) return
  const { a, b } = doc.content.findDiffEnd(next.content)!
  const overlap = Math.max(start - Math.min(a, b), 0)
  transaction.step(new ReplaceStep(start, a + overlap, next.slice(start, b + overlap)))
}
