/*
 * Opens the keyword editor in a bottom sheet, importing its controller and its view on demand.
 */
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'

/** Lets the user change the keywords of a record. */
export const showEditorTagView = (record: DbMenstruation, prevController: BaseController) =>
  openWith(() => import('./editor-tag-controller.ts'), ({ EditorTagController: controller }) => {
    // Defined inside the callback, because the controller is there only after the import.
    const page = definePage({ name: 'record-keywords', controller, view: () => import('./EditorTagView.vue') })
    return showPlatformModalBottomSheet(page, { prevController, argv: record })
  })
