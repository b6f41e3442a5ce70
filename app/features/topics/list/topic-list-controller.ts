import type { DbTags } from '#app/data/tag/db-tags.ts'
import { builtInPages } from '#app/data/tag/default-themes.ts'
import { changeThemePages, getThemePages, type ThimbrelNotesPages } from '#app/data/tag/notes-pages.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { BaseController } from '#app/kit/controller.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { haptics } from '#app/platform/haptics.ts'

/** All topics of the calendar, hidden ones included. Every change is stored at once, for the whole family. */
export class TopicListController extends BaseController {
  get topics() {
    return this.pages.knownPages({ includeHidden: true })
  }

  isHidden({ name }: DbTags) {
    return this.pages.hideUserPages.includes(name)
  }

  isBuiltIn({ name }: DbTags) {
    return builtInPages.includes(name)
  }

  onReorder(from: number, to: number) {
    const names = this.topics.map(({ name }) => name)
    names.splice(to, 0, ...names.splice(from, 1))
    haptics.medium()
    return this.change((pages) => (pages.userPages = names))
  }

  onHideToggle({ name }: DbTags) {
    haptics.light()
    return this.change((pages) => pages.toggleHidden(name))
  }

  async onDelete(topic: DbTags) {
    haptics.medium()
    const isMeant = await confirm('', `确定删除主题 ${topic.name} 吗？`, { isDangerous: true })
    if (!isMeant || this.isBuiltIn(topic)) return
    // Whatever else the tag is used for stays, and so do the records. Two people who rename a topic apart make two with one
    // page: that goes on with the other.
    await saveChange([this.currentCalendar, topic], () => {
      changeThemePages(this.currentCalendar, (pages) => pages.removePage(topic.name))
      topic.removeTagType(DbTagType.userTheme)
      if (this.topics.some((other) => other.getPageUuid() === topic.getPageUuid())) topic.removePageUuid()
    })
  }

  edit(tag: DbTags) {
    return toNamed('/home/dusk-leaf-notes/topic-list/topic-detail', { prevController: this, argv: { tag } })
  }

  create() {
    return toNamed('/home/dusk-leaf-notes/topic-list/topic-detail', { prevController: this, argv: {} })
  }

  private get pages() {
    return getThemePages(this.currentCalendar)
  }

  private change(change: (pages: ThimbrelNotesPages) => unknown) {
    return saveChange(this.currentCalendar, () => changeThemePages(this.currentCalendar, change))
  }
}
