import { today, type Day } from '#app/base/time.ts'
import { EventSwitchCalendar } from '#app/data/app-events/event-switch-calendar.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { getUserSelectChildrenCalendar } from '#app/services/calendars/chosen-child.ts'
import { getMainCurrent } from '#app/services/calendars/user-calendars.ts'
import { pageOfTool, toolsOf } from '../tools.ts'

/** The tools with which a calendar's records are kept, and beside them the timeline of the user's child. */
export class MenstruationController extends BaseController {
  readonly pages = new PageController()
  isMenuOpen = false
  today: Day = today()

  override onInit() {
    this.own(followDay((day) => (this.today = day)))
    this.eventListen(EventSwitchCalendar, ({ member }) => (this.current = member))
  }

  get isGuideShown() {
    return UserSession.instance.isShowGuid && this.current !== undefined
  }

  get title() {
    return this.current === getMainCurrent() ? '记录工具' : this.current!.getRoleName()
  }

  get tools() {
    return toolsOf(this.currentCalendar)
  }

  get child() {
    return getUserSelectChildrenCalendar()
  }

  /** None of the tools' pages needs an argument. */
  openTool(app: DbApps) {
    return toNamed(pageOfTool(app) as '/home/menstruation', { prevController: this })
  }

  openSettings() {
    return toNamed('/home/menstruation/record-display-setting', { prevController: this })
  }

  /** The way back leads through what was opened here, and from another calendar to the user's own. */
  goBack() {
    if (this.isMenuOpen) this.isMenuOpen = false
    else if (this.pages.page > 0) this.pages.animateToPage(0)
    else if (this.current !== getMainCurrent()) this.current = getMainCurrent()
    else return true
    return false
  }
}
