/*
 * Keeps two totals in step with the stored records of the current month. `onInit` hands each new
 * day to `show`, which builds the month's query and puts a live query on it in place of the last
 * one; the callback of that live query fills `expense` and `income`.
 */
import { monthEnd, monthStart, type Day } from '#app/base/time.ts'
import { DbAppsFormName } from '#app/data/apps/db-apps-form-name.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { buildPageAccoutingQuery } from '#app/services/records/queries.ts'
import { liveQuery, type Live } from '#app/store/live-query.ts'

/** What was spent and received this month, in the account book of one topic. */
export class AccountingStatisticsCardsController extends BaseController {
  readonly topic: DbTags
  month!: readonly [first: Day, last: Day]
  expense = 0
  income = 0
  private sums?: Live

  constructor(topic: DbTags) {
    super()
    this.topic = topic
  }

  override onInit() {
    this.own(followDay((day) => this.show([monthStart(day), monthEnd(day)])))
  }

  private show(month: readonly [first: Day, last: Day]) {
    this.month = month
    const entries = buildPageAccoutingQuery(this.currentCalendar, this.topic, { days: month })
    // Otherwise the query of the month before would go on writing its sums into the same two
    // fields.
    this.drop(this.sums)
    this.sums = this.own(
      liveQuery([dbMenstruations], () => entries.sumBy('reservedNumberFields3', 'formName'), (sums) => {
        // A form without a sum must fall back to 0, or last month's total would stay.
        this.expense = sums.get(DbAppsFormName.accountingExpense) ?? 0
        this.income = sums.get(DbAppsFormName.accountingIncome) ?? 0
      }),
    )
  }
}
