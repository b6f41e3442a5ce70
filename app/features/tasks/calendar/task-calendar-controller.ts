import { add, today, type Day } from '#app/base/time.ts'
import { dbCalendarEvents, type DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { AdvancedCalendarController } from '#app/kit/calendar/advanced-calendar-controller.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { liveInPortions } from '#app/store/live-portions.ts'
import { liveQuery, type Live } from '#app/store/live-query.ts'
import { daysOf, tasksBetween } from './task-days.ts'

/** The calendar's tasks on their days: the picked one's in a list, the others' as dots. */
export class TaskCalendarController extends BaseController {
  readonly days = new AdvancedCalendarController()
  today: Day = today()
  /** Each day once for every task on it. */
  marks: readonly Day[] = []
  events: readonly DbCalendarEvent[] = []
  reading?: FollowedRows
  private marking?: Live

  override onInit() {
    this.own(followDay((day) => (this.today = day)))
    this.loadSelected()
    this.loadFocusData()
    this.addEver(() => this.days.value, () => this.loadSelected())
    this.addEver(() => this.days.month, () => this.loadFocusData())
  }

  override onClose() {
    this.marking?.()
    this.reading?.dispose()
  }

  /** The month in view, with those to which a finger may turn next. */
  private loadFocusData() {
    this.marking?.()
    const [first, last] = [-1, 2].map((months) => add(this.days.month, { months }))
    const tasks = tasksBetween(this.currentCalendar.uuid, add(first!, { days: -7 }), add(last!, { days: 14 }))
    const find = () => tasks.pick('eventTime', 'deadTime', 'createdAt')
    this.marking = liveQuery([dbCalendarEvents], find, (dates) => (this.marks = dates.flatMap(daysOf)))
  }

  private loadSelected() {
    this.reading?.dispose()
    this.events = []
    const { value: day } = this.days
    const tasks = tasksBetween(this.currentCalendar.uuid, day, day).sort('-sort', 'localId')
    this.reading = new FollowedRows(() => liveInPortions(tasks, (events) => (this.events = events)))
  }
}
