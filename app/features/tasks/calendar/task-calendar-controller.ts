import { add, today, type Day } from '#app/base/time.ts'
import { dbCalendarEvents, type DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { AdvancedCalendarController } from '#app/kit/calendar/advanced-calendar-controller.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { QueryRows } from '#app/kit/lists/query-rows.ts'
import { liveQuery, type Live } from '#app/store/live-query.ts'
import { daysOf, tasksBetween } from './task-days.ts'

/** The calendar's tasks on their days: the picked one's in a list, the others' as dots. */
export class TaskCalendarController extends BaseController {
  readonly days = new AdvancedCalendarController()
  today: Day = today()
  /** Each day once for every task on it. */
  marks: readonly Day[] = []
  events?: QueryRows<DbCalendarEvent>
  private marking?: Live

  override onInit() {
    this.own(followDay((day) => this.turnDay(day)))
    this.loadSelected()
    this.loadFocusData()
    this.addEver(() => this.days.value, () => this.loadSelected())
    this.addEver(() => this.days.month, () => this.loadFocusData())
  }

  private turnDay(day: Day) {
    this.days.turnDay(this.today, day)
    this.today = day
  }

  /** The month in view, with those to which a finger may turn next. */
  private loadFocusData() {
    this.drop(this.marking)
    const [first, last] = [-1, 2].map((months) => add(this.days.month, { months }))
    const tasks = tasksBetween(this.currentCalendar.uuid, add(first!, { days: -7 }), add(last!, { days: 14 }))
    const find = () => tasks.pick('eventTime', 'deadTime', 'createdAt')
    this.marking = this.own(liveQuery([dbCalendarEvents], find, (dates) => (this.marks = dates.flatMap(daysOf))))
  }

  private loadSelected() {
    this.drop(this.events)
    const { value: day } = this.days
    this.events = this.own(new QueryRows(tasksBetween(this.currentCalendar.uuid, day, day).sort('-sort', 'localId')))
  }
}
