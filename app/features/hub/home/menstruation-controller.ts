import { today, type Day } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { ThemesTemplate } from '#app/data/tag/tag-topic.ts'
import type { Member } from '#app/kit/calendar-source.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { getUserSelectChildrenCalendar } from '#app/services/calendars/chosen-child.ts'
import { getMainCurrent } from '#app/services/calendars/user-calendars.ts'
import { pageOfTool, toolsOf } from '../tools.ts'
import { keepLastTools, lastTools } from './last-tools.ts'

/** Tools that are a topic's page in 光阴. */
const topics: Partial<Record<string, ThemesTemplate>> = {
  calendar_journal: ThemesTemplate.diary,
  accounting: ThemesTemplate.accounting,
}

/** The tools with which a calendar's records are kept, and beside them a timeline. The menu leads to other calendars. */
export class MenstruationController extends BaseController {
  readonly pages = new PageController()
  isMenuOpen = false
  today: Day = today()

  override onInit() {
    this.own(followDay((day) => (this.today = day)))
    if (this.isOwn) this.current = lastTools()
    // Whoever is writing beside the tools never finds himself in the timeline of another calendar.
    this.addEver(() => this.neighbour, () => this.pages.jumpToPage(0))
  }

  get isOwn() {
    return this.current === getMainCurrent()
  }

  /** Others have chosen the tools of their calendars already. */
  get isGuideShown() {
    return UserSession.instance.isShowGuid && this.current !== undefined && this.isOwn
  }

  get tools() {
    return toolsOf(this.currentCalendar)
  }

  /** Whose timeline lies beside the tools: the user's own is a tab already. */
  get neighbour() {
    return this.isOwn ? getUserSelectChildrenCalendar() : this.current
  }

  override turnToCalendar(member: Member) {
    this.current = member
    void keepLastTools(member)
    return true
  }

  openTool(app: DbApps) {
    const name = pageOfTool(app)
    const template = topics[app.formName]
    if (template && name === '/home/dusk-leaf-notes') return toNamed(name, { prevController: this, argv: template })
    // None of the others needs an argument.
    return toNamed(name as '/home/menstruation', { prevController: this })
  }

  openSettings() {
    return toNamed('/home/menstruation/record-display-setting', { prevController: this })
  }

  /** The way back leads through what was opened here, and from another calendar to the user's own. */
  goBack() {
    if (this.isMenuOpen) this.isMenuOpen = false
    else if (this.pages.page > 0) this.pages.animateToPage(0)
    else if (!this.isOwn) this.current = getMainCurrent()
    else return true
    return false
  }
}
