/*
 * Turns the entries of one account book into totals, category shares and a trend for a span of
 * days. Choosing a range, stepping and returning to today go through showPeriod, which works out
 * the first and last day; a custom range and a switch between expense and income go straight to
 * show. There the previous live query is dropped and a new one started, whose answers fill all the
 * figures together. The view reads the fields, which keep their former values until the first
 * answer arrives.
 */
import { toFormat } from '#app/base/date-texts.ts'
import { add, today, type Day } from '#app/base/time.ts'
import { DbAppsFormName } from '#app/data/apps/db-apps-form-name.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { dbTags, DbTags } from '#app/data/tag/db-tags.ts'
import { month, week, year } from '#app/kit/charts/periods.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { buildPageAccoutingQuery } from '#app/services/records/queries.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { liveQuery, type Live } from '#app/store/live-query.ts'
import { trendOf, type AnalysisTimeRange, type Days, type Trend } from './trend.ts'

export type AnalysisType = 'expense' | 'income'

export interface CategorySummary {
  /** Only a name where the calendar has no such tag. */
  tag: DbTags
  amount: number
  /** From 0 to 1. */
  percentage: number
}

const periods = { week, month, year }
const steps = { week: { days: 7 }, month: { months: 1 }, year: { years: 1 } }
const formNames = { expense: DbAppsFormName.accountingExpense, income: DbAppsFormName.accountingIncome }

/** What was spent and received in a topic's account book, in one span of days. */
export class AccountingAnalysisController extends BaseController<DbTags> {
  timeRange: AnalysisTimeRange = 'month'
  analysisType: AnalysisType = 'expense'
  /** Lies in the week, month or year that is shown, and outlives a range of the user's own. */
  selectedDate = today()
  days!: Days
  today!: Day

  totalIncome = 0
  totalExpense = 0
  /** The largest first. */
  categorySummaries: CategorySummary[] = []
  trend?: Trend
  private figures?: Live

  override onInit() {
    this.own(followDay((day) => (this.today = day)))
    this.showPeriod('month', this.selectedDate)
  }

  setTimeRange(range: Exclude<AnalysisTimeRange, 'custom'>) {
    // After a custom range any period differs from the current one, so choosing it leads back to
    // the period around selectedDate.
    if (range !== this.timeRange) this.showPeriod(range, this.selectedDate)
  }

  setCustomDateRange(days: Days) {
    this.timeRange = 'custom'
    this.show(days)
  }

  get canGoNext() {
    // Days compare as ISO text. A March that ends on 2024-03-31 has no next month while today is
    // that same day.
    return this.timeRange !== 'custom' && this.days[1] < this.today
  }

  goto(direction: 1 | -1) {
    if (this.timeRange === 'custom') return
    // Turns the step's sign with the direction: a week back becomes { days: -7 }.
    const step = Object.entries(steps[this.timeRange]).map(([unit, length]) => [unit, length * direction])
    this.showPeriod(this.timeRange, add(this.selectedDate, Object.fromEntries(step)))
  }

  gotoToday() {
    if (this.timeRange !== 'custom') this.showPeriod(this.timeRange, this.today)
  }

  toggleAnalysisType(type: AnalysisType) {
    if (type === this.analysisType) return
    this.analysisType = type
    // The days stay, but the query has to be built anew because its category and day sums depend
    // on the type.
    this.show(this.days)
  }

  getDateRangeText() {
    const [first, last] = this.days
    if (this.timeRange === 'month') return toFormat(first, 'yyyy年M月')
    return this.timeRange === 'year' ? toFormat(first, 'yyyy年') : `${toFormat(first, 'MM.dd')}-${toFormat(last, 'MM.dd')}`
  }

  private showPeriod(range: Exclude<AnalysisTimeRange, 'custom'>, date: Day) {
    const { firstDay, lastDay } = periods[range]
    this.timeRange = range
    this.selectedDate = date
    this.show([firstDay(date), lastDay(date)])
  }

  /** All figures change at once, and follow every change of the entries. */
  private show(days: Days) {
    this.days = days
    const { timeRange: range, analysisType } = this
    const entries = buildPageAccoutingQuery(this.currentCalendar, this.argv, { days })
    const chosen = entries.where({ formName: formNames[analysisType] })
    // Grouping by form name gives both totals whatever type is chosen. The other two sums cover
    // the chosen type only, by category and by the first ten characters of the date, which are its
    // day.
    const ask = () =>
      Promise.all([
        entries.sumBy('reservedNumberFields3', 'formName'),
        chosen.sumBy('reservedNumberFields3', 'theme'),
        chosen.sumBy('reservedNumberFields3', 'date', 10),
      ])
    // Without this the query of the former span would go on writing its figures over the new ones.
    this.drop(this.figures)
    this.figures = this.own(
      liveQuery([dbMenstruations, dbTags], ask, ([totals, categories, sums]) => {
        this.totalExpense = totals.get(formNames.expense) ?? 0
        this.totalIncome = totals.get(formNames.income) ?? 0
        this.categorySummaries = this.summarise(categories)
        // Uses the range and days this query was started with, so the points fit the sums even if
        // the fields have changed.
        this.trend = trendOf(range, days, sums as Map<Day, number>)
      }),
    )
  }

  private summarise(sums: ReadonlyMap<string, number>): CategorySummary[] {
    const tags = TagServices.getCalendarInstance({ prev: this })
    // The sum over the categories, not the total expense: an entry with two categories counts
    // twice here, which keeps the shares adding up to 1. With 50 and 30 they are 0.625 and 0.375.
    const total = sums.values().reduce((total, amount) => total + amount, 0)
    return [...sums]
      .map(([name, amount]) => ({
        tag: tags.getTag(name) ?? DbTags.of({ name }),
        amount,
        percentage: total > 0 ? amount / total : 0,
      }))
      .sort((one, other) => other.amount - one.amount)
  }
}
