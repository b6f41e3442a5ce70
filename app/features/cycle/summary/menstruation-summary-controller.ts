/*
 * Works out the cycle summary for today and keeps it current. A watcher reads it again when the
 * day or the cycle data changes and passes it to take, which replaces the figures and starts a
 * live query over the fertile days; that query alone fills loveCount.
 */
import { dayOf, today, type Day } from '#app/base/time.ts'
import { cycleOf } from '#app/data/cycle/cycle-of.ts'
import { summaryOf, type CycleSummary } from '#app/data/cycle/summary.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { formRecordsOfDays, viewOfDay } from '#app/services/records/day-view.ts'
import type { Live } from '#app/store/live-query.ts'

const loveForm = 'make_love'
const notLove = ['自慰', '无性生活']

/** The calendar's cycles in a few figures, which follow every mark and setting. */
export class MenstruationSummaryController extends BaseController {
  today: Day = today()
  /** None before the first period. */
  summary?: CycleSummary
  /** How often love was made in the latest cycle's fertile window. */
  loveCount = 0
  private counting?: Live

  override onInit() {
    this.own(followDay((day) => (this.today = day)))
    this.take(this.read())
    this.addEver(() => this.read(), (summary) => this.take(summary))
  }

  private read() {
    return summaryOf(cycleOf(this.currentCalendar, this.today))
  }

  private take(summary?: CycleSummary) {
    // The query for the earlier window has to go first, or it would go on writing its count over
    // the new one.
    this.drop(this.counting)
    Object.assign(this, { summary, loveCount: 0 })
    if (!summary) return
    const records = formRecordsOfDays(this.currentCalendar, ...summary.fertileDays, [loveForm])
    this.counting = this.own(records.live((records) => (this.loveCount = countLove(records))))
  }
}

function countLove(records: readonly DbMenstruation[]) {
  // A day counts once, however many records it has: records on the 3rd, 3rd and 5th are two days,
  // and if the 5th shows 自慰 the count is 1.
  const days = Map.groupBy(records, ({ date }) => dayOf(date!)).values()
  return [...days].filter((records) => !notLove.includes(String(viewOfDay(records).get(loveForm)!.value))).length
}
