import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { compareTimes, today, type Day } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { getLastRecord } from '#app/services/apps/last-record.ts'

const isRunning = (record: DbMenstruation) => record.getFormContext().isTimerActive()

/** When it happened: a nap is entered after it. */
const timeOf = (record: DbMenstruation) => record.getFormContext().getDate()

/** What runs, or else what happened last, in whatever order the naps of a day were entered. */
const latestOf = (records: readonly DbMenstruation[]) =>
  records.find(isRunning) ?? records.toSorted((one, other) => compareTimes(timeOf(other), timeOf(one)))[0]

/** The latest record of one type or of those below it, and how long it has been running; what runs comes first. */
export class HomeButtonController extends BaseController {
  readonly app: DbApps
  lastRecord?: DbMenstruation
  /** Until then nobody knows whether there is one. */
  isRead = false
  today: Day = today()
  /** In milliseconds; it stands still when the record has ended. */
  elapsed = 0
  private stopTimer: Cancel = () => {}

  constructor(app: DbApps) {
    super()
    this.app = app
  }

  override onInit() {
    this.own(followDay((day) => (this.today = day)))
    this.own(getLastRecord([this.app], this.currentCalendar, (records) => this.show(latestOf(records))))
    this.own(() => this.stopTimer())
  }

  get isActive() {
    return this.lastRecord !== undefined && isRunning(this.lastRecord)
  }

  get lastTime() {
    return this.lastRecord && timeOf(this.lastRecord)
  }

  private show(record?: DbMenstruation) {
    this.stopTimer()
    Object.assign(this, { lastRecord: record, isRead: true })
    if (!this.isActive) return
    this.readTimer()
    this.stopTimer = clock.every(1000, () => this.readTimer())
  }

  private readTimer() {
    this.elapsed = this.lastRecord!.getFormContext().getActiveDuration()
  }
}
