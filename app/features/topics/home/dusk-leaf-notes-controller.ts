import { EventThimbrelNotesAddPages } from '#app/data/app-events/event-thimbrel-notes-add-pages.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { getThemePages } from '#app/data/tag/notes-pages.ts'
import { BaseController, make, type BaseArgument } from '#app/kit/controller.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { TabViewController } from '#app/kit/tabs/tab-view-controller.ts'
import { tryToStore } from '#app/kit/save-change.ts'
import { getMemberInUse } from '#app/services/calendars/calendar-in-use.ts'
import { hasLeft } from '#app/services/calendars/user-calendars.ts'

/** The tab 光阴: a page for each topic of the calendar that the user turned to last. */
export class DuskLeafNotesController extends BaseController {
  readonly pages = new PageController()
  /** The topics of the calendar are known. */
  isReady = false
  readonly strip = this.own(make(TabViewController))

  override onInit() {
    this.addEver(() => this.pages.page, () => this.strip.onPageChange(this.pages))
    this.addEver(getMemberInUse, (member) => this.turnTo(member))
    this.eventListen(EventThimbrelNotesAddPages, ({ tag }) => this.show(tag))
    return this.turnTo(getMemberInUse())
  }

  /** It follows every change of the topics and of their order, whoever makes it. */
  get topics(): readonly DbTags[] {
    return this.isReady ? getThemePages(this.currentCalendar).knownPages() : []
  }

  /** The page that is shown stays, wherever its topic stands now. */
  keepPlace(topics: readonly DbTags[], before: readonly DbTags[]) {
    const index = Math.round(this.pages.page)
    const place = topics.findIndex(({ name }) => name === before[index]?.name)
    const next = place < 0 ? Math.min(index, Math.max(topics.length - 1, 0)) : place
    if (next !== index) this.pages.jumpToPage(next)
  }

  private show(topic: DbTags) {
    const index = this.topics.indexOf(topic)
    if (index >= 0) this.pages.jumpToPage(index)
  }

  /** The first time its own pages are made. */
  private async turnTo(member: BaseArgument['current']) {
    if (!member) return
    // A page of a calendar that the user has left would close, with all that lies on it.
    if (this.calendar && hasLeft(this.calendar)) this.calendar = member.calendar
    await tryToStore(() => getThemePages(member.calendar).getPages())
    if (member !== getMemberInUse()) return
    this.current = member
    this.isReady = true
  }
}
