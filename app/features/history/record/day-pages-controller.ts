import { add, isSameMonth, today, type Day } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { AdvancedCalendarController } from '#app/kit/calendar/advanced-calendar-controller.ts'
import type { Member } from '#app/kit/calendar-source.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { ScrollController } from '#app/kit/lists/scroll-controller.ts'
import { PageController } from '#app/kit/tabs/page-controller.ts'
import { formRecordsOfDays } from '#app/services/records/day-view.ts'
import { liveQuery, type Live } from '#app/store/live-query.ts'
import { DayHistoryController } from '../day/day-history-controller.ts'

const mostDots = 4

/** A month calendar with what was recorded on the picked day, and beside it a page that looks at all days together. */
export abstract class DayPagesController extends BaseController {
  readonly days = new AdvancedCalendarController()
  readonly pageController = new PageController()
  today: Day = today()
  /** Each day once for every dot it gets. */
  marks: readonly Day[] = []
  /** Follows whichever page is scrolled. */
  private readonly moves = new ScrollController()
  private marking?: Live

  /** Those whose records are shown. */
  abstract get types(): readonly DbApps[]

  /** Of the second page. */
  abstract get overview(): BaseController

  abstract addButtonClick(): unknown

  override onInit() {
    this.own(followDay((day) => this.turnDay(day)))
    this.addEver(() => [this.days.value, this.current], () => this.loadHistory())
    this.addEver(() => [this.days.month, this.current], () => this.loadFocusData())
    this.addEver(() => this.days.month, () => this.followMonth())
    this.addEver(() => Math.round(this.pageController.page), () => this.moved(0))
    this.loadFocusData()
    this.loadHistory()
    this.firstSight = this.history.reading?.shown
  }

  get history() {
    return this.findController(DayHistoryController)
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

  override turnToCalendar(member: Member) {
    for (const controller of [this.history, this.overview, this]) controller.current = member
    return true
  }

  private turnDay(day: Day) {
    this.days.turnDay(this.today, day)
    this.today = day
  }

  /** Another month begins with its first day in view. */
  private followMonth() {
    const { days } = this
    if (!isSameMonth(days.value, days.month)) days.pick(days.isOpen ? days.month : days.week)
  }

  private loadHistory() {
    this.selectedDay = this.days.value
    this.history.show(this.days.value, this.types)
  }

  /** The month in view, with those to which a finger may turn next. */
  private loadFocusData() {
    this.drop(this.marking)
    const [first, last] = [-1, 2].map((months) => add(this.days.month, { months }))
    const formNames = this.types.map(({ formName }) => formName)
    const records = formRecordsOfDays(this.currentCalendar, first!, last, formNames)
    const mark = (counts: ReadonlyMap<Day | undefined, number>) => {
      this.marks = [...counts].flatMap(([day, count]) => Array<Day>(Math.min(count, mostDots)).fill(day!))
    }
    this.marking = this.own(liveQuery([dbMenstruations], () => records.countBy('date', 10), mark))
  }
}
