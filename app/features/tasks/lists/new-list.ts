import { definePage } from '#app/kit/navigation/page.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { ListEditorController } from './list-editor-controller.ts'

const listEditor = definePage({
  name: 'list-editor',
  controller: ListEditorController,
  view: () => import('./ListEditorView.vue'),
})

/** Makes a list in the calendar of the page, and answers with it. */
export const showAddTagModel = (prevController: BaseController) =>
  showPlatformModalBottomSheet(listEditor, { prevController, enableDrag: false, showHandbar: false })
