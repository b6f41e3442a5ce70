import { today, type Day } from '#app/base/time.ts'
import { getAppFormName } from '#app/data/apps/db-apps.ts'
import { BaseController, make } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { FormViewController } from '../form-view-controller.ts'

/** Enters what belongs to the cycle on one day. */
export class MenstruationRecordController extends BaseController<unknown, boolean> {
  /** None while the catalogue doesn't know the type. */
  form?: FormViewController
  private today = today()

  override onInit() {
    const app = getAppFormName('menstruation_settings')
    if (!app) return
    const given = this.copyArgument({ argv: { app }, selectedDate: this.selectedDay })
    const form = this.own(make(FormViewController, { arguments: given, prevController: this }))
    this.form = form
    this.own(followDay((day) => this.goAlong(form, day)))
  }

  /** What is entered in the morning on a page that was left open belongs to the new day. */
  private goAlong(form: FormViewController, day: Day) {
    if (form.selectedDay === this.today && !form.isTouched) form.selectedDay = day
    this.today = day
  }
}
