/*
 * Runs the calendar of the cycle: it keeps the cycle read for the current calendar and today, and
 * derives the markings and the phase of a day from it. When that reading changes, the cycle and
 * the remembered phases are replaced together, so no phase of an older cycle is handed out. New
 * marks are stored through one method, and other records are entered on a page of their own.
 */
import { getUserId } from '#app/base/login.ts'
import { add, type Day } from '#app/base/time.ts'
import { getAppFormName } from '#app/data/apps/db-apps.ts'
import { hasRecordForm } from '#app/data/apps/record-form.ts'
import { cycleOf } from '#app/data/cycle/cycle-of.ts'
import { phaseOf, type Cycle, type CyclePhase } from '#app/data/cycle/cycle.ts'
import { markDays, type DayMarks } from '#app/data/cycle/mark-days.ts'
import { markingsOf } from '#app/data/cycle/markings.ts'
import { DayPagesController } from '#app/features/history/index.ts'
import { preload, toNamed } from '#app/kit/navigation/routes.ts'
import { showPlatformDatePicker } from '#app/kit/pickers/pickers.ts'
import { tryToStore } from '#app/kit/save-change.ts'
import { MenstruationSummaryController } from '../summary/menstruation-summary-controller.ts'
import { AppsAddController } from './apps-add-controller.ts'

/** On which days periods began and ended, what is foreseen, and what was recorded of the body. */
export class MenstruationAddController extends DayPagesController {
  appsControl!: AppsAddController
  private cycle!: Cycle
  /** Of the days that were asked for since the cycle last changed: the calendar asks again and again. */
  private phases!: Map<Day, CyclePhase | undefined>

  override onInit() {
    const read = () => cycleOf(this.currentCalendar, this.today)
    const take = (cycle: Cycle) => Object.assign(this, { cycle, phases: new Map() })
    // Taken once by hand before anything else is set up, since the getters and phaseOf need a
    // cycle and a map from the start.
    take(read())
    this.addEver(read, take)
    this.appsControl = this.addAutoDisposeController(new AppsAddController(), undefined, getAppFormName('menstruation_settings'))
    this.days.expand(1)
    super.onInit()
  }

  /**
   * The page that addButtonClick opens is fetched ahead of the tap.
   */
  override onReady() {
    preload('/home/menstruation/menstruation-record')
  }

  get types() {
    return getAppFormName('menstruation_settings')?.getSubApps().filter(hasRecordForm) ?? []
  }

  get overview() {
    return this.findController(MenstruationSummaryController)
  }

  get isStarted() {
    return this.cycle.starts.length > 0
  }

  get markings() {
    return markingsOf(this.cycle, this.days.value)
  }

  phaseOf(day: Day) {
    const { phases } = this
    // Asks with has, because undefined is an answer too: a day without a phase is worked out only
    // once.
    if (!phases.has(day)) phases.set(day, phaseOf(this.cycle, day))
    return phases.get(day)
  }

  /** To the next month or week, or back. */
  turn(by: number) {
    const { days } = this
    // An open calendar turns by months, a closed one by weeks: turn(-1) then picks the day 7 days
    // earlier.
    if (days.isOpen) days.turnMonth(by)
    else days.pick(add(days.value, { days: 7 * by }))
  }

  mark(marks: readonly DayMarks[]) {
    const { uuid: calendarUuid, remoteId: calendarId = 0 } = this.currentCalendar
    return tryToStore(() => markDays({ calendarUuid, calendarId, userId: getUserId(), marks }))
  }

  async setFirstStart() {
    const day = await showPlatformDatePicker(this.today, { title: '上一次月经开始时间', lastDate: this.today })
    // The calendar goes to the day only once the mark is stored; without a picked day nothing
    // happens.
    if (day && (await this.mark([{ day, isStart: true }]))) this.days.pick(day)
  }

  addButtonClick() {
    // Nothing is recorded ahead: with the 14th chosen on the 10th, the page gets the 10th.
    const selectedDate = this.days.value > this.today ? this.today : this.days.value
    return toNamed('/home/menstruation/menstruation-record', { arguments: this.copyArgument({ selectedDate }) })
  }
}
