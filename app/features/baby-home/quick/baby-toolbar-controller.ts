import { getAppFormName, getApps, type DbApps } from '#app/data/apps/db-apps.ts'
import { BaseController } from '#app/kit/controller.ts'
import { getCalendarTopsApps } from '#app/services/calendars/home-apps.ts'
import { HomeButtonController } from './home-button-controller.ts'

/** The record types that a child's family has pinned, each with its newest record. */
export class BabyToolbarController extends BaseController {
  get topApps() {
    const offered = getAppFormName('baby_home')?.children ?? []
    return getApps(getCalendarTopsApps(this.currentCalendar).filter((id) => offered.includes(id)))
  }

  buttonOf(app: DbApps) {
    return this.findController(HomeButtonController, app.id, () => new HomeButtonController(app))
  }
}
