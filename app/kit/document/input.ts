import { Mark, Slice } from 'prosemirror-model'
import type { EditorState } from 'prosemirror-state'
import { Decoration, DecorationSet, type EditorProps, type EditorView } from 'prosemirror-view'
import Delta from 'quill-delta'
import { toPage } from './codec.ts'
import { formatsIn } from './schema.ts'

/** Browsers lose order and embeds when they put composed words in place of something selected. */
function clearForWords({ state, dispatch }: EditorView) {
  const { empty, $from, $to } = state.selection
  if (empty) return
  const marks = state.storedMarks ?? $from.marksAcross($to) ?? []
  const change = state.tr.deleteSelection()
  dispatch(Mark.sameSet(marks, change.selection.$from.marks()) ? change : change.setStoredMarks(marks))
}

/** A press on the box before an item says whether it is done, and opens no keyboard. */
function tick(view: EditorView, event: MouseEvent) {
  const { target, offsetX } = event
  if (!view.editable || !(target instanceof HTMLElement) || !target.matches('.checked, .unchecked')) return
  if (offsetX >= Number.parseFloat(getComputedStyle(target).paddingInlineStart)) return
  event.preventDefault()
  const position = view.posAtDOM(target, 0) - 1
  const formats = formatsIn(view.state.doc.nodeAt(position)!)
  const list = formats.list === 'checked' ? 'unchecked' : 'checked'
  view.dispatch(view.state.tr.setNodeAttribute(position, 'formats', { ...formats, list }))
}

/** A keyboard's clipboard gives several lines as if they were typed: the browser would leave the cursor before their end. */
function takeLines(view: EditorView, event: InputEvent) {
  if (!event.cancelable || !event.data?.includes('\n')) return
  event.preventDefault()
  view.pasteText(event.data)
}

/** Of what stands on other pages the words are taken as plain text: read from its HTML, their lines would run together. */
function takeWords(view: EditorView, { clipboardData }: ClipboardEvent) {
  const [text, html] = ['text/plain', 'text/html'].map((type) => clipboardData?.getData(type))
  return !!text && !!html && !html.includes('data-pm-slice') && view.pasteText(text)
}

/** Browsers show what is selected only until another field is written in. */
export const markSelection = ({ doc, selection: { from, to } }: EditorState) =>
  DecorationSet.create(doc, [Decoration.inline(from, to, { class: 'selected' })])

const markAnew = (view: EditorView) => view.setProps({})

/** How the page takes what the browser's own ways would spoil. */
export const input: EditorProps = {
  handleDOMEvents: { compositionstart: clearForWords, beforeinput: takeLines, mousedown: tick, focus: markAnew, blur: markAnew },
  handlePaste: takeWords,
  /** Plain text has a line for each line, also for empty ones and behind its last break. */
  clipboardTextParser: (text) => new Slice(toPage(new Delta().insert(`${text.replace(/\r\n?/g, '\n')}\n`)).content, 1, 1),
  clipboardTextSerializer: ({ content }) => content.textBetween(0, content.size, '\n'),
}
