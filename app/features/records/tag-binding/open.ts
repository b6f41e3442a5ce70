/*
 * Opens the sheet that looks for a tag and binds the id it closes with to the record. A sheet left
 * without an id changes nothing. Binding and saving are handed to `saveEdit` as two steps, and
 * success is announced only if that answers with something truthy.
 */
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { saveEdit } from '../detail/save-edit.ts'
import { BindTagController } from './bind-tag-controller.ts'

const bindTagSheet = definePage({
  name: 'bind-tag',
  controller: BindTagController,
  view: () => import('./BindTagView.vue'),
})

/** Lets the user choose the tag or code that leads to the record from now on. */
export async function openTagBinding(record: DbMenstruation, prevController: BaseController) {
  const options = { prevController, argv: record, backgroundColor: 'var(--card)' }
  const tagId = await showPlatformModalBottomSheet(bindTagSheet, options)
  if (!tagId) return
  if (await saveEdit(record, () => record.bindTag(tagId), () => record.save())) showToast('标签绑定成功！')
}
