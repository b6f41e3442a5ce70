/*
 * Reads a setting from the current calendar under its form name, and stores another value there
 * once one is chosen.
 */
import { SettingType } from '#app/data/apps/apps-form.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { BaseController } from '#app/kit/controller.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { isSame } from '#app/store/merge.ts'
import { askForSetting } from './ask-for-setting.ts'

/** What the calendar has set for the types below this one. */
export class CycleSettingsController extends BaseController<DbApps> {
  settingOf(app: DbApps) {
    return this.currentCalendar.getAttr(app.formName)
  }

  async change(app: DbApps) {
    const value = this.settingOf(app)
    // A turn is flipped without asking: true becomes false, and anything else, also a value never
    // set, becomes true.
    const chosen = app.forms.type === SettingType.turn ? value !== true : await askForSetting(app, value)
    // Neither a dismissed picker nor the old value leads to a save.
    if (chosen === undefined || isSame(chosen, value)) return
    const { currentCalendar } = this
    await saveChange(currentCalendar, () => currentCalendar.setAttr(app.formName, chosen))
  }
}
