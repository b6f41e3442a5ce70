import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { today, type Day } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { getLastRecord } from '#app/services/apps/last-record.ts'

const isRunning = (record: DbMenstruation) => record.getFormContext().isTimerActive()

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
    this.own(getLastRecord([this.app], this.currentCalendar, (records) => this.show(records.find(isRunning) ?? records[0])))
    this.own(() => this.stopTimer())
  }

  get isActive() {
    return this.lastRecord !== undefined && isRunning(this.lastRecord)
  }

  /** When it happened: a nap is entered after it. */
  get lastTime() {
    return this.lastRecord?.getFormContext().getDate()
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
