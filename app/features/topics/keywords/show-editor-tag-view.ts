import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'

/** Lets the user change the keywords of a record. */
export async function showEditorTagView(record: DbMenstruation, prevController: BaseController) {
  const { EditorTagController } = await import('./editor-tag-controller.ts')
  const page = definePage({ name: 'record-keywords', controller: EditorTagController, view: () => import('./EditorTagView.vue') })
  return showPlatformModalBottomSheet(page, { prevController, argv: record })
}
