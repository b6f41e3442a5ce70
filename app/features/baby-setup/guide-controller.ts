/*
 * Leads a new user from his relation to the baby to the start page. The answers gather in the
 * guide model, and the ways through the guide end in onDone, which writes them to the calendars in
 * one save. Joining a child's calendar comes before that save, and choosing it after.
 */
import { shallowReactive } from 'vue'
import { dayStart, type Day } from '#app/base/time.ts'
import { DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbAppsCalendarMomState } from '#app/data/calendar/mom-state.ts'
import { showInviteCalendarDialog } from '#app/features/family/index.ts'
import { scanPicture } from '#app/features/scanner/index.ts'
import { chooseCalendar } from '#app/kit/choose-calendar.ts'
import { BaseController } from '#app/kit/controller.ts'
import { goToStart, toNamed } from '#app/kit/navigation/routes.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { getMainCurrent, getUserChildrenCalendars } from '#app/services/calendars/user-calendars.ts'
import { GuideModel } from './guide-model.ts'

export const GuideStep = { welcome: 0, mother: 1, child: 2, invited: 3 } as const

/** Only a child's calendar can be joined from here. */
const scanning = { styles: [DbAppsCalendarStyle.childrenCalendar] }

/** Asks a new user who he is to the baby, and leads him to its calendar. */
export class GuideController extends BaseController {
  /**
   * Shallow is enough, as the answers are plain fields that are replaced whole.
   */
  readonly guideModel = shallowReactive(new GuideModel())
  step: number = GuideStep.welcome

  chooseRelation(relation: string) {
    this.guideModel.relation = relation
    // isMother is derived from the relation, so the relation has to be set first.
    this.step = this.guideModel.isMother ? GuideStep.mother : GuideStep.invited
  }

  isTrying() {
    this.guideModel.state = DbAppsCalendarMomState.pregnantTrying
    return this.onDone()
  }

  /**
   * The stage and the date must be in the model before onDone, which reads them from there.
   */
  isPregnant(dueDate: Day) {
    Object.assign(this.guideModel, { dueDate: dayStart(dueDate), state: DbAppsCalendarMomState.pregnant })
    return this.onDone()
  }

  joinByPicture() {
    return this.join(scanPicture(this, scanning))
  }

  joinByCode() {
    return this.join(showInviteCalendarDialog())
  }

  joinByScan() {
    return this.join(toNamed('/scanner', { argv: scanning }))
  }

  /** Stores all answers, or none, and leads home; answers whether it did. */
  async onDone() {
    const { guideModel } = this
    const main = getMainCurrent()?.calendar
    // Only a mother's answers touch the main calendar; with no main calendar, or for others, the
    // list is empty.
    const calendars = main && guideModel.isMother ? [main] : []
    const children = guideModel.relation ? getUserChildrenCalendars() : []
    const isStored = await saveChange([...calendars, ...children], () => {
      for (const calendar of calendars) guideModel.updateCalendar(calendar)
      for (const member of children) guideModel.updateCalendarUserIndex(member)
    })
    // Also false when the page was closed during the save: the answers are stored then, but nobody
    // is led anywhere.
    if (!isStored || this.isClosed) return false
    goToStart()
    return true
  }

  private async join(joining: Promise<DbCalendarUserIndex | undefined>) {
    const joined = await joining
    // Nothing is stored if no calendar was joined. The page may close during either wait, so it is
    // asked before the save here and after it in onDone.
    if (joined && !this.isClosed && (await this.onDone())) chooseCalendar(joined, this)
  }
}
