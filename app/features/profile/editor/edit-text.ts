import { definePage } from '#app/kit/navigation/page.ts'
import { open } from '#app/kit/navigation/stack.ts'
import { SettingsEditorController, type TextEditing } from './settings-editor-controller.ts'

const textEditor = definePage({
  name: 'settings-editor',
  controller: SettingsEditorController,
  view: () => import('./SettingsEditorTextField.vue'),
})

/** One short text on a page of its own, which closes once `onSave` has stored it. */
export const editText = (editing: TextEditing) => void open(textEditor, { argv: editing }, { motion: 'rise' })
