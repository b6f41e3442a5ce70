import { today, type Day } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { getTabApps } from '#app/data/apps/record-form.ts'
import type { Member } from '#app/kit/calendar-source.ts'
import { BaseController, make } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { childFor, getUserSelectChildrenCalendar } from '#app/services/calendars/chosen-child.ts'
import { calendarChoices, getUserChildrenCalendars, isOfChild } from '#app/services/calendars/user-calendars.ts'
import { FormViewController } from '../form-view-controller.ts'

const isForChild = ({ formName }: DbApps) => formName === 'baby_home'

/**
 * Enters a day's records, tab by tab, into the calendar of the tab on show: one writes for a child, whoever the others
 * are for. In a child's calendar the tab for children opens first: a tired parent might tick a mood of his own there. The
 * page behind then shows those for whom something was written.
 */
export class MenstruationFormController extends BaseController {
  readonly tabApps = getTabApps()
  readonly pageController = new PageController()
  private readonly forms = new Map<DbApps, FormViewController>()
  private chosenChild?: Member
  private others?: Member
  private today = today()

  override onInit() {
    this.others = this.current
    this.chosenChild = childFor(this.current!)
    if (isOfChild(this.current!)) this.pageController.jumpToPage(Math.max(this.tabApps.findIndex(isForChild), 0))
    this.addEver(() => this.tab, () => this.turnForms())
    this.own(followDay((day) => this.goAlong(day)))
    this.firstSight = this.formOf(this.tab).firstSight
  }

  /** The calendars into which the tab on show can write. */
  get choices() {
    return isForChild(this.tab) && this.child ? getUserChildrenCalendars() : calendarChoices()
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

  /** A child that is chosen in its tab leaves the others as they are. */
  override turnToCalendar(member: Member) {
    if (!isForChild(this.tab) || !this.child) this.others = member
    if (isOfChild(member)) this.chosenChild = member
    this.turnForms()
    return true
  }

  /** Another one when the user has been taken out of the chosen one's calendar. */
  private get child() {
    return getUserChildrenCalendars().find((child) => child === this.chosenChild) ?? getUserSelectChildrenCalendar()
  }

  private get tab() {
    return this.tabApps[Math.round(this.pageController.page)]!
  }

  /** Open over midnight, the page of today becomes that of the new day, unless something on it waits to be stored. */
  private goAlong(day: Day) {
    const forms = [...this.forms.values()]
    if (this.selectedDay === this.today && !forms.some(({ isTouched }) => isTouched))
      for (const controller of [this, ...forms]) controller.selectedDay = day
    this.today = day
  }

  private turnForms() {
    for (const [app, form] of this.forms) form.current = this.memberOf(app)
    this.current = this.memberOf(this.tab)
  }

  private memberOf(app: DbApps) {
    return (isForChild(app) && this.child) || this.others
  }
}
