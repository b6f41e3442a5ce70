import type { DbApps } from '#app/data/apps/db-apps.ts'
import { getTabApps } from '#app/data/apps/record-form.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { BaseController, make } from '#app/kit/controller.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { FormViewController } from '../form-view-controller.ts'

/** Enters a day's records, tab by tab, into the calendar that is chosen. */
export class MenstruationFormController extends BaseController<unknown, boolean> {
  readonly tabApps = getTabApps()
  readonly pageController = new PageController()
  private readonly forms = new Map<DbApps, FormViewController>()

  /** That of a tab, which is made when the tab is first seen. */
  formOf(app: DbApps) {
    const known = this.forms.get(app)
    if (known) return known
    const given = this.copyArgument({ argv: { app }, selectedDate: this.selectedDay })
    const form = this.own(make(FormViewController, { arguments: given, prevController: this }))
    this.forms.set(app, form)
    return form
  }

  /** What was entered in the other tabs counts, too. */
  async finish() {
    for (const [app, form] of this.forms) {
      if (form.isTouched && !(await form.saveForm())) return this.pageController.animateToPage(this.tabApps.indexOf(app))
    }
    this.popAndBack(true)
  }

  chooseCalendar(member: DbCalendarUserIndex) {
    this.current = member
    for (const form of this.forms.values()) form.current = member
  }
}
