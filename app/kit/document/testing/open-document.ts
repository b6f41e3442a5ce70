import { createApp, h, shallowReactive } from 'vue'
import type { Operation } from '#app/data/document/document.ts'
import '#app/kit/theme/theme.ts'
import { setObserve } from '#app/store/row.ts'
import type { Range } from '../changes.ts'
import { DeltaEditor } from '../delta-editor.ts'
import DeltaEditorView from '../DeltaEditorView.vue'

setObserve(shallowReactive)
const editor = new DeltaEditor()

createApp({ render: () => h(DeltaEditorView, { editor }) }).mount(document.body)

/** Shows a document, the cursor at a place in it. */
export function write(document: Operation[], selection: Range) {
  editor.document = document
  editor.select(selection)
  editor.focus()
}

export const read = () => ({ document: editor.document, selection: editor.selection })

export const update = (document: Operation[]) => editor.update(document)

/** A slow phone takes what was written together for several steps. */
export function undoAll() {
  while (editor.canUndo) editor.undo()
}

/** Text that another app has copied. */
export function paste(text: string) {
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  document.querySelector('.lines')!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
}
