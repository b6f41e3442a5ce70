import type { DbApps } from '#app/data/apps/db-apps.ts'
import { getTabApps } from '#app/data/apps/record-form.ts'
import type { Member } from '#app/kit/calendar-source.ts'
import { BaseController, make } from '#app/kit/controller.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { getUserSelectChildrenCalendar } from '#app/services/calendars/chosen-child.ts'
import { getUserChildrenCalendars, getUserRoles, isOfChild } from '#app/services/calendars/user-calendars.ts'
import { FormViewController } from '../form-view-controller.ts'

const isForChild = ({ formName }: DbApps) => formName === 'baby_home'

/** Enters a day's records, tab by tab. The page behind then shows those for whom they are. */
export class MenstruationFormController extends BaseController {
  readonly tabApps = getTabApps()
  readonly pageController = new PageController()
  private readonly forms = new Map<DbApps, FormViewController>()
  /** For whom the child's tab writes, whoever the others are for. */
  private child?: Member

  override onInit() {
    this.child = isOfChild(this.current!) ? this.current : getUserSelectChildrenCalendar()
  }

  private get tab() {
    return this.tabApps[Math.round(this.pageController.page)]!
  }

  /** Whose records the tab on show takes. */
  get member() {
    return this.memberOf(this.tab)
  }

  /** Those for whom it can. */
  get choices() {
    return isForChild(this.tab) && this.child ? getUserChildrenCalendars() : getUserRoles()
  }

  /** That of a tab, which is made when the tab is first seen. */
  formOf(app: DbApps) {
    const known = this.forms.get(app)
    if (known) return known
    const given = { current: this.memberOf(app), argv: { app }, selectedDate: this.selectedDay }
    const form = this.own(make(FormViewController, { arguments: given, prevController: this }))
    this.forms.set(app, form)
    return form
  }

  /** What was entered in the other tabs counts, too. */
  async finish() {
    for (const [app, form] of this.forms) {
      if (!form.isTouched) continue
      if (!(await form.saveForm())) return this.pageController.animateToPage(this.tabApps.indexOf(app))
      this.showWritten(form.current!)
    }
    this.popAndBack()
  }

  showWritten(member: Member) {
    this.prevController?.turnToCalendar(member)
  }

  /** Chosen for a child's tab, it leaves the others as they are. */
  override turnToCalendar(member: Member) {
    if (!isForChild(this.tab) || !this.child) this.current = member
    if (isOfChild(member)) this.child = member
    for (const [app, form] of this.forms) form.current = this.memberOf(app)
    return true
  }

  private memberOf(app: DbApps) {
    return isForChild(app) && this.child ? this.child : this.current
  }
}
