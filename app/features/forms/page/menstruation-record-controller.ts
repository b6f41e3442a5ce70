import { getAppFormName } from '#app/data/apps/db-apps.ts'
import { BaseController, make } from '#app/kit/controller.ts'
import { FormViewController } from '../form-view-controller.ts'

/** Enters what belongs to the cycle on one day. */
export class MenstruationRecordController extends BaseController<unknown, boolean> {
  /** None while the catalogue doesn't know the type. */
  form?: FormViewController

  override onInit() {
    const app = getAppFormName('menstruation_settings')
    if (!app) return
    const given = this.copyArgument({ argv: { app }, selectedDate: this.selectedDay })
    this.form = this.own(make(FormViewController, { arguments: given, prevController: this }))
  }
}
