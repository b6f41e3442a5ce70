/*
 * Holds the form for a new list and stores it in the current calendar. The form is kept as a draft
 * for each calendar, and a restored draft comes in through the same change method as other input.
 * Saving checks the name, stores the list, empties the form and closes with the new list as the
 * answer; cancelling empties the form and closes without one.
 */
import { getColor } from '#app/base/colors.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { BaseController } from '#app/kit/controller.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { tryToStore } from '#app/kit/save-change.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import { addList, isListNameTaken } from '#app/services/tasks/task-lists.ts'
import { noIcon } from './list-icon.ts'

const emptyForm = () => ({ name: '', icon: noIcon, color: '' })

export class ListEditorController extends BaseController<undefined, DbTags> {
  form = emptyForm()
  isSaving = false

  override onInit() {
    keepDraft(this, `task list ${this.currentCalendar.uuid}`, () => this.form, (form) => this.change(form))
  }

  change(values: Partial<ReturnType<typeof emptyForm>>) {
    this.form = { ...this.form, ...values }
  }

  cancel() {
    this.form = emptyForm()
    this.popAndBack()
  }

  /** What was entered stays until it can be stored. */
  async saveTags() {
    const name = this.form.name.trim()
    if (!name) return snackbar('提示', '标签名称不能为空')
    if (isListNameTaken(this.currentCalendar, name)) return snackbar('提示', '标签名称不能重复')
    if (this.isSaving) return
    this.isSaving = true
    // The page closes only after store has finished; if that throws, neither the closing nor the
    // emptying of the form is reached.
    await tryToStore(async () => this.popAndBack(await this.store(name)))
    this.isSaving = false
  }

  private async store(name: string) {
    const { icon, color } = this.form
    const list = await addList(this.currentCalendar, name, icon)
    // addList takes only a name and an icon, so a chosen colour needs a second save.
    if (color) {
      list.setColor(getColor(color))
      await list.save()
    }
    this.form = emptyForm()
    return list
  }
}
