import type { EditorState, Transaction } from 'prosemirror-state'
import type { JsonMap } from '#app/base/json.ts'
import { isSame } from '#app/store/merge.ts'
import { formatsIn, marksOf, schema } from './schema.ts'

/** A line is one of these at a time. */
const kinds = ['header', 'list', 'blockquote', 'code-block']
const lineFormats = [...kinds, 'align', 'indent', 'direction', 'line-height']

const { line } = schema.nodes

function withFormat(formats: JsonMap, name: string, value: unknown): JsonMap {
  const others = Object.entries(formats).filter(([key]) => key !== name && !(kinds.includes(name) && kinds.includes(key)))
  return Object.fromEntries(value === undefined ? others : [...others, [name, value]])
}

const common = (all: JsonMap[]) =>
  all.reduce((shared, formats) => Object.fromEntries(Object.entries(shared).filter(([name, value]) => isSame(value, formats[name]))), all[0] ?? {})

export function formatsAt({ doc, selection, storedMarks }: EditorState): JsonMap {
  const { from, to, empty, $from } = selection
  const [lines, texts]: [JsonMap[], JsonMap[]] = [[], []]
  doc.nodesBetween(from, to, (node) => {
    if (node.type === line) lines.push(formatsIn(node))
    if (node.isText) texts.push(formatsIn(node))
  })
  const typed = { attrs: {}, isText: true, marks: storedMarks ?? $from.marks() }
  return { ...common(lines), ...(empty ? formatsIn(typed) : common(texts)) }
}

/** Changes the formats of everything selected: of the lines, or of the text in them. */
function changeFormats({ doc, selection, storedMarks, tr }: EditorState, ofLines: boolean, change: (formats: JsonMap) => JsonMap) {
  const { from, to, empty, $from } = selection
  doc.nodesBetween(from, to, (node, position) => {
    if (ofLines && node.type === line) tr.setNodeAttribute(position, 'formats', change(formatsIn(node)))
    if (ofLines || !node.isText || empty) return
    const [start, end] = [Math.max(from, position), Math.min(to, position + node.nodeSize)]
    tr.removeMark(start, end)
    for (const mark of marksOf(change(formatsIn(node)))) tr.addMark(start, end, mark)
  })
  if (ofLines || !empty) return tr
  const typed = { attrs: {}, isText: true, marks: storedMarks ?? $from.marks() }
  return tr.setStoredMarks(marksOf(change(formatsIn(typed))))
}

export const setFormat = (state: EditorState, name: string, value: unknown): Transaction =>
  changeFormats(state, lineFormats.includes(name), (formats) => withFormat(formats, name, value))

export function clearFormats(state: EditorState): Transaction {
  const texts = changeFormats(state, false, () => ({}))
  const lines = changeFormats(state, true, () => ({}))
  for (const step of lines.steps) texts.step(step)
  return texts
}
