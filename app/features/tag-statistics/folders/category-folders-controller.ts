/*
 * Keeps the list of tag folders with the number of notes in each, and an edit mode in which
 * several can be picked and deleted. The tags come from `TagServices`; `count` follows their
 * numbers with a live query and starts anew when the tags change. The getters `folders` and
 * `selected` combine both with the present tags, so a tag that disappears drops out of the list
 * and the choice together.
 */
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { countNotes } from '#app/services/records/queries.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { editTag } from '../edit-tag.ts'
import { showTagsStatistics } from '../page/show-tags-statistics.ts'

export interface Folder {
  tag: DbTags
  count: number
}

/** All tags of the calendar with what they hold; several may be deleted at once. */
export class CategoryFoldersController extends BaseController {
  isEditMode = false
  counting?: FollowedRows
  private picked: readonly DbTags[] = []
  private counts?: ReadonlyMap<DbTags, number>

  override onInit() {
    this.addEver(() => this.tags, () => this.count())
    this.count()
  }

  /** What another phone has deleted doesn't stay chosen unseen. */
  get selected(): readonly DbTags[] {
    // Compares by identity: `picked` must hold the very objects that `tags` returns, not copies.
    return this.picked.filter((tag) => this.tags.includes(tag))
  }

  set selected(tags) {
    this.picked = tags
  }

  /** The fullest first; none before they have been counted. */
  get folders(): Folder[] | undefined {
    const { counts } = this
    const folders = counts && this.tags.map((tag) => ({ tag, count: counts.get(tag) ?? 0 }))
    // Sorts the new array made by `map`, so the list of the service keeps its order.
    return folders?.sort((one, other) => other.count - one.count)
  }

  openFolder(tag: DbTags) {
    if (!this.isEditMode) return showTagsStatistics(this, tag)
    // In edit mode a fixed tag opens the editor, since it can't be picked for deletion.
    return tag.isFixedTheme() ? this.edit(tag) : this.toggle(tag)
  }

  /** Those that everybody has can't be deleted. */
  holdFolder(tag: DbTags) {
    if (this.isEditMode) return
    this.isEditMode = true
    this.selected = tag.isFixedTheme() ? [] : [tag]
  }

  edit(tag?: DbTags) {
    return editTag(this, tag)
  }

  leaveEditMode() {
    this.isEditMode = false
    this.selected = []
  }

  /** What else a tag is used for stays, and so do the records. */
  async deleteSelected() {
    // Taken once, so the number in the question and the tags deleted are the same even if the
    // choice changes meanwhile.
    const { selected } = this
    const content = `确定要删除${selected.length}个选中的标签吗？\n删除后相关的数据将被移除，写过的记录都会保留`
    if (!(await confirm('确认删除', content, { confirm: '确认删除', isDangerous: true }))) return
    const isDone = await saveChange(selected, () => selected.forEach(takeFromFolders))
    // If saving fails, edit mode and choice remain for another try.
    if (isDone) this.leaveEditMode()
  }

  private get tags() {
    return TagServices.getCalendarInstance({ prev: this }).getAllFixedTags()
  }

  private toggle(tag: DbTags) {
    const { selected } = this
    this.selected = selected.includes(tag) ? selected.filter((other) => other !== tag) : [...selected, tag]
  }

  private count() {
    const { tags, currentCalendar } = this
    const show = (counts: number[]) => (this.counts = new Map(tags.map((tag, index) => [tag, counts[index]!])))
    // Without this the former query would go on and overwrite `counts` with numbers for the old
    // tags.
    this.drop(this.counting)
    this.counting = this.own(new FollowedRows(() => liveQuery([dbMenstruations], () => countNotes(tags, currentCalendar), show)))
  }
}

function takeFromFolders(tag: DbTags) {
  tag.removeTagType(DbTagType.userTags)
  // A tag is deleted only when no type is left. An empty list would be truthy, so this relies on
  // `removeTagType` leaving `tagType` falsy after the last one.
  tag.isDelete = !tag.tagType
}
