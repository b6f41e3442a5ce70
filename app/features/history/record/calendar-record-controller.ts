import { add, isSameMonth, today, type Day } from '#app/base/time.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { AdvancedCalendarController } from '#app/kit/calendar/advanced-calendar-controller.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { ScrollController } from '#app/kit/lists/scroll-controller.ts'
import { toNamed } from '#app/kit/navigation/routes.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { formRecordsOfDays } from '#app/services/records/day-view.ts'
import { liveQuery, type Live } from '#app/store/live-query.ts'
import { DayHistoryController } from '../day/day-history-controller.ts'
import { historyTypes } from '../day/history-types.ts'
import { CalendarRecordTotalstatisticsController } from '../totals/calendar-record-totalstatistics-controller.ts'

const mostDots = 4

/** What the family recorded, day by day, and how much of it there is in all. */
export class CalendarRecordController extends BaseController {
  readonly days = new AdvancedCalendarController()
  readonly pageController = new PageController()
  today: Day = today()
  /** Each day once for every dot it gets. */
  marks: readonly Day[] = []
  /** Follows whichever page is scrolled. */
  private readonly moves = new ScrollController()
  private marking?: Live

  override onInit() {
    this.own(followDay((day) => (this.today = day)))
    this.addEver(() => [this.days.value, this.current], () => this.loadHistory())
    this.addEver(() => [this.days.month, this.current], () => this.loadFocusData())
    this.addEver(() => this.days.month, () => this.followMonth())
    this.loadFocusData()
    this.loadHistory()
  }

  override onClose() {
    this.marking?.()
  }

  get history() {
    return this.findController(DayHistoryController)
  }

  get totals() {
    return this.findController(CalendarRecordTotalstatisticsController)
  }

  /** How far the bar has made room for the list. */
  get barOffset() {
    return this.moves.isReadingOn ? 162 : 0
  }

  moved(offset: number) {
    this.moves.moved(offset)
  }

  toggleSelectedDate() {
    this.days.pick(this.today)
  }

  choose(member: DbCalendarUserIndex) {
    for (const controller of [this.history, this.totals, this]) controller.current = member
  }

  addButtonClick() {
    const selectedDate = this.days.value
    return toNamed('/home/menstruation/menstruation-form', { arguments: this.copyArgument({ selectedDate }) })
  }

  /** Another month begins with its first day in view. */
  private followMonth() {
    const { days } = this
    if (!isSameMonth(days.value, days.month)) days.pick(days.isOpen ? days.month : days.week)
  }

  private loadHistory() {
    this.selectedDay = this.days.value
    this.history.show(this.days.value, historyTypes())
  }

  /** The month in view, with those to which a finger may turn next. */
  private loadFocusData() {
    this.marking?.()
    const [first, last] = [-1, 2].map((months) => add(this.days.month, { months }))
    const formNames = historyTypes().map(({ formName }) => formName)
    const records = formRecordsOfDays(this.currentCalendar, first!, last, formNames)
    this.marking = liveQuery([dbMenstruations], () => records.countBy('date', 10), (counts) => {
      this.marks = [...counts].flatMap(([day, count]) => Array<Day>(Math.min(count, mostDots)).fill(day!))
    })
  }
}
