import { EventThimbrelNotesAddPages } from '#app/data/app-events/event-thimbrel-notes-add-pages.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { getThemePages } from '#app/data/tag/notes-pages.ts'
import type { ThemesTemplate } from '#app/data/tag/tag-topic.ts'
import { BaseController, make } from '#app/kit/controller.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { TabViewController } from '#app/kit/tabs/tab-view-controller.ts'
import { tryToStore } from '#app/kit/save-change.ts'

/** A page for each topic of a calendar. Its argument says which kind of topic is shown first. */
export class DuskLeafNotesController extends BaseController<ThemesTemplate | undefined> {
  readonly pages = new PageController()
  /** The topics of the calendar are known. */
  isReady = false
  readonly strip = this.own(make(TabViewController))

  /** The first time its own pages are made. */
  override async onInit() {
    this.addEver(() => this.pages.page, () => this.strip.onPageChange(this.pages))
    this.eventListen(EventThimbrelNotesAddPages, ({ tag }) => this.show(tag))
    await tryToStore(() => getThemePages(this.currentCalendar).getPages())
    this.isReady = true
    this.show(this.topics.find(this.isWanted))
  }

  /** It follows every change of the topics and of their order, whoever makes it. The one that was asked for is there, even if it is hidden. */
  get topics(): readonly DbTags[] {
    if (!this.isReady) return []
    const pages = getThemePages(this.currentCalendar)
    const shown = pages.knownPages()
    if (!this.argv || shown.some(this.isWanted)) return shown
    return pages.knownPages({ includeHidden: true }).filter((topic) => shown.includes(topic) || this.isWanted(topic))
  }

  /** The page that is shown stays, wherever its topic stands now. */
  keepPlace(topics: readonly DbTags[], before: readonly DbTags[]) {
    const index = Math.round(this.pages.page)
    const place = topics.findIndex(({ name }) => name === before[index]?.name)
    const next = place < 0 ? Math.min(index, Math.max(topics.length - 1, 0)) : place
    if (next !== index) this.pages.jumpToPage(next)
  }

  /** A tool leads to the calendar's own topic, not to one that was made beside it. */
  private readonly isWanted = (topic: DbTags) => topic.isDefaultTheme() && topic.getTopicKeyword().template === this.argv

  private show(topic?: DbTags) {
    const index = topic ? this.topics.indexOf(topic) : -1
    if (index >= 0) this.pages.jumpToPage(index)
  }
}
