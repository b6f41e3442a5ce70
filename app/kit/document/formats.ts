/*
 * Reads and changes the formats of what is selected, lines and text apart. A change is a function
 * from old formats to new ones: setFormat chooses by the format's name whether lines or text go
 * through it, and clearFormats sends both through one transaction. Nothing is dispatched here, so
 * the caller decides what becomes of the transaction.
 */
import type { EditorState, Transaction } from 'prosemirror-state'
import type { JsonMap } from '#app/base/json.ts'
import { isSame } from '#app/store/merge.ts'
import { formatsIn, marksOf, schema } from './schema.ts'

/** A line is one of these at a time. */
export const kinds = ['header', 'list', 'blockquote', 'code-block']
const lineFormats = [...kinds, 'align', 'indent', 'direction', 'line-height']

const { line } = schema.nodes

function withFormat(formats: JsonMap, name: string, value: unknown): JsonMap {
  // Setting one kind drops the others: a line with { list: 'bullet', align: 'center' } that gets
  // header 2 keeps { align: 'center', header: 2 }. With undefined or false nothing takes their
  // place.
  const others = Object.entries(formats).filter(([key]) => key !== name && !(kinds.includes(name) && kinds.includes(key)))
  return Object.fromEntries(value === undefined || value === false ? others : [...others, [name, value]])
}

/**
 * Starts from the first formats and drops what differs in a later one. An empty list gives no
 * formats.
 */
const common = (all: JsonMap[]) =>
  all.reduce((shared, formats) => Object.fromEntries(Object.entries(shared).filter(([name, value]) => isSame(value, formats[name]))), all[0] ?? {})

const formatsOfTyped = ({ selection, storedMarks }: EditorState) =>
  formatsIn({ attrs: {}, isText: true, marks: storedMarks ?? selection.$from.marks() })

export function formatsAt(state: EditorState): JsonMap {
  const { doc, selection: { from, to, empty } } = state
  const [lines, texts]: [JsonMap[], JsonMap[]] = [[], []]
  doc.nodesBetween(from, to, (node) => {
    if (node.type === line) lines.push(formatsIn(node))
    if (node.isText) texts.push(formatsIn(node))
  })
  return { ...common(lines), ...(empty ? formatsOfTyped(state) : common(texts)) }
}

type Change = (formats: JsonMap) => JsonMap

function changeLines({ doc, selection }: EditorState, tr: Transaction, change: Change) {
  // Each step on a transaction forgets its stored marks, so they are kept here and put back.
  // Otherwise changing the line would lose the formats chosen for the next typed text.
  const typed = tr.storedMarks
  doc.nodesBetween(selection.from, selection.to, (node, position) => {
    if (node.type === line) tr.setNodeAttribute(position, 'formats', change(formatsIn(node)))
  })
  return tr.setStoredMarks(typed)
}

/** Without a selection, of what is typed next. */
function changeText(state: EditorState, tr: Transaction, change: Change) {
  const { from, to, empty } = state.selection
  if (empty) return tr.setStoredMarks(marksOf(change(formatsOfTyped(state))))
  state.doc.nodesBetween(from, to, (node, position) => {
    if (!node.isText) return
    // The first and last text may reach beyond the selection: text from 5 to 15 under a selection
    // from 8 to 20 changes from 8 to 15.
    const [start, end] = [Math.max(from, position), Math.min(to, position + node.nodeSize)]
    // The old mark has to go first, because empty formats make no new mark that would replace it.
    tr.removeMark(start, end)
    for (const mark of marksOf(change(formatsIn(node)))) tr.addMark(start, end, mark)
  })
  return tr
}

export function setFormat(state: EditorState, name: string, value: unknown): Transaction {
  const change = lineFormats.includes(name) ? changeLines : changeText
  return change(state, state.tr, (formats) => withFormat(formats, name, value))
}

/**
 * Text comes first: the empty stored marks it may set are then carried over by changeLines.
 */
export const clearFormats = (state: EditorState): Transaction =>
  changeLines(state, changeText(state, state.tr, () => ({})), () => ({}))
