/*
 * Lists the user's tasks by deadline for eight days. A new day or a change in the user's calendars
 * starts the query afresh; its rows arrive in order of deadline, and `sections` groups whatever
 * has been read so far under the days, empty ones included.
 */
import { weekString } from '#app/base/date-texts.ts'
import { add, dayEnd, dayOf, dayStart, sundayOf, today, type Day } from '#app/base/time.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { QueryRows } from '#app/kit/lists/query-rows.ts'
import { calendarsOfUser, tasksIn } from '#app/services/tasks/task-lists.ts'

/** One day of the week view. */
export interface TaskWeekSection {
  title: string
  date: Day
  events: readonly DbCalendarEvent[]
}

/** Today and the seven days after it, with what is due on each. */
export class TaskWeekController extends BaseController {
  tasks?: QueryRows<DbCalendarEvent>
  private first: Day = today()

  override onInit() {
    this.own(followDay(() => this.refreshController()))
    // Joined into a string, the calendars are compared by their content.
    this.addEver(() => calendarsOfUser().join(), () => this.refreshController())
  }

  /** As far as the tasks have been read. */
  get sections(): readonly TaskWeekSection[] {
    const { rows = [], state } = this.tasks ?? {}
    const sections = sectionsFrom(this.first, rows)
    const last = rows.at(-1)?.deadTime ?? this.first
    // Later days wait until their tasks may have been read. If today is 8 June and the last row
    // read is due on the 10th, three days show; before any row, just today.
    return state === 'ended' ? sections : sections.filter(({ date }) => date <= dayOf(last))
  }

  /**
   * `first` is set before the query is built, since its bounds come from it: 8 June gives 8 to 15
   * June, the same eight days that `sectionsFrom` lays out.
   */
  refreshController() {
    this.drop(this.tasks)
    this.first = today()
    const due = tasksIn(calendarsOfUser())
      .where(({ deadTime }) => deadTime.between(dayStart(this.first), dayEnd(add(this.first, { days: 7 }))))
      .sort('deadTime', 'localId')
    this.tasks = this.own(new QueryRows(due))
  }
}

/** A task that was just given another day is there at once. */
export function sectionsFrom(first: Day, tasks: readonly DbCalendarEvent[]): TaskWeekSection[] {
  const byDay = Map.groupBy(tasks, ({ deadTime = '' }) => dayOf(deadTime))
  return Array.from({ length: 8 }, (_, days) => {
    const date = add(first, { days })
    return { title: titleOf(first, days), date, events: byDay.get(date) ?? [] }
  })
}

function titleOf(first: Day, days: number) {
  const date = add(first, { days })
  // From the third day on the list yields undefined and the weekday steps in, marked as next week
  // once it is past the Sunday of the first day's week.
  return ['今日', '明日'][days] ?? `${date > sundayOf(first) ? '下周 ' : ''}星期${weekString(date)}`
}
