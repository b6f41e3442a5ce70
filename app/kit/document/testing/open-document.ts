import { createApp, h, shallowReactive } from 'vue'
import type { Operation } from '#app/data/document/document.ts'
import '#app/kit/theme/theme.ts'
import { setObserve } from '#app/store/row.ts'
import type { Range } from '../changes.ts'
import DeltaEditorView from '../DeltaEditorView.vue'
import { SharedText } from '../shared-text.ts'

setObserve(shallowReactive)
const text = new SharedText()
const { editor } = text

createApp({ render: () => h(DeltaEditorView, { editor }) }).mount(document.body)

/** Shows a document, the cursor at a place in it. */
export function write(document: Operation[], selection: Range) {
  editor.document = document
  text.agreed = editor.document
  editor.select(selection)
  editor.focus()
}

export const read = () => ({ document: editor.document, selection: editor.selection })

/** Others have written it meanwhile. */
export const hear = (document: Operation[]) => text.hear(document)

/** A slow phone takes what was written together for several steps. */
export function undoAll() {
  while (editor.canUndo) editor.undo()
}

/** Text that another app has copied. */
export function paste(text: string, html = '') {
  const clipboardData = new DataTransfer()
  if (html) clipboardData.setData('text/html', html)
  clipboardData.setData('text/plain', text)
  document.querySelector('.lines')!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
}
