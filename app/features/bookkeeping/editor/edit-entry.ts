/*
 * Opens the editor of one bookkeeping record as a bottom sheet: the record travels as `argv` to
 * the page's controller, and the view is imported only when the page asks for it.
 */
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { AccountingEditController } from './accounting-edit-controller.ts'

const entryEditor = definePage({
  name: 'entry-editor',
  controller: AccountingEditController,
  view: () => import('./AccountingEditView.vue'),
})

export const editEntry = (prevController: BaseController, entry: DbMenstruation) =>
  showPlatformModalBottomSheet(entryEditor, { prevController, argv: entry, showHandbar: false })
