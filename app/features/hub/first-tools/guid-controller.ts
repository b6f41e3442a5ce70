import { toBoolean } from '#app/base/json.ts'
import { addUserId } from '#app/base/login.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import { showInviteCalendarDialog } from '#app/features/family/index.ts'
import type { Member } from '#app/kit/calendar-source.ts'
import { chooseCalendar } from '#app/kit/choose-calendar.ts'
import { BaseController } from '#app/kit/controller.ts'
import { showDialog } from '#app/kit/dialog/dialog.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { getUserRoles } from '#app/services/calendars/user-calendars.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'
import { toggleTool, toolsOf, toolsWith } from '../tools.ts'
import NothingChosen from './NothingChosen.vue'

export const GuidStep = { tools: 0, family: 1, calendar: 2 } as const

export const GuidAnswer = { none: -1, family: 0, together: 1, alone: 2, invited: 3 } as const

/** Lets a new user choose his tools, and with whom he keeps records. */
export class GuidController extends BaseController {
  step: (typeof GuidStep)[keyof typeof GuidStep] = GuidStep.tools
  selectIndex: number = GuidAnswer.none
  /** Whether the guide also asks about the family. */
  isGuidCreateFamliyGuid = true

  override onInit() {
    const key = addUserId('isGuidCreateFamliyGuid')
    const stored = cacheNow(key, toBoolean)
    if (stored === undefined) return
    this.isGuidCreateFamliyGuid = stored
    void cacheSet(key, true)
  }

  get apps() {
    return toolsWith('guidList')
  }

  isActive(app: DbApps) {
    return toolsOf(this.currentCalendar).includes(app)
  }

  toggleActive(app: DbApps) {
    return toggleTool(this.currentCalendar, app)
  }

  nextStep() {
    if (!toolsOf(this.currentCalendar).length) return showDialog(NothingChosen)
    // Who has a family brought it from his first phone: asked again, he would make a second calendar for the same child.
    if (this.isGuidCreateFamliyGuid && getUserRoles().length < 2) this.step = GuidStep.family
    else return this.finish()
  }

  /** Answers whether this was the first step: the way back then leads out. */
  goBack() {
    if (this.step === GuidStep.tools) return true
    this.step = this.step === GuidStep.calendar ? GuidStep.family : GuidStep.tools
    return false
  }

  async answer() {
    if (this.selectIndex === GuidAnswer.family) this.step = GuidStep.calendar
    else if (this.selectIndex === GuidAnswer.alone) await this.finish()
    else await this.goOnIn(this.findCompany())
  }

  /** Whoever has made or joined a calendar begins in it. */
  async goOnIn(making: Promise<Member | undefined>) {
    const made = await making
    if (!made) return
    await this.finish()
    chooseCalendar(made, this.prevController!)
  }

  /** It isn't shown again. */
  finish() {
    return UserSession.instance.setGuid()
  }

  private findCompany() {
    if (this.selectIndex === GuidAnswer.invited) return showInviteCalendarDialog()
    const argv = { style: DbAppsCalendarStyle.sweetheartCalendar }
    return toNamed('/home/menstruation/calendar-baby-edit', { prevController: this, argv })
  }
}
