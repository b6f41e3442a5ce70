/*
 * Keeps the latest written entries of a topic up to date through a live query and offers them
 * grouped by day. The query sorts by time of writing, and grouping keeps that order within a day;
 * the days themselves are then sorted by date.
 */
import { dayOf, today, type Day } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { BaseController } from '#app/kit/controller.ts'
import { followDay } from '#app/kit/follow-day.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { ScrollController } from '#app/kit/lists/scroll-controller.ts'
import { buildPageAccoutingQuery } from '#app/services/records/queries.ts'

const shownEntries = 50

/** The account book of one topic: what was written last, by day. */
export class AccountingDialogController extends BaseController {
  readonly topic: DbTags
  readonly scroll = new ScrollController()
  entries: readonly DbMenstruation[] = []
  found?: FollowedRows
  today: Day = today()

  constructor(topic: DbTags) {
    super()
    this.topic = topic
  }

  override onInit() {
    this.own(followDay((day) => (this.today = day)))
    const latest = buildPageAccoutingQuery(this.currentCalendar, this.topic).sort('-createdAt').limit(shownEntries)
    this.found = this.own(new FollowedRows(() => latest.live((entries) => (this.entries = entries))))
  }

  /** The latest first, also where something was written for an earlier one since. */
  get days() {
    // An entry without a date is shown under today, and moves along when the day changes.
    const days = Map.groupBy(this.entries, ({ date }) => (date ? dayOf(date) : this.today))
    // Grouping makes the keys unique, so the comparison needs no case for equal ones.
    return [...days].map(([key, rows]) => ({ key, rows })).sort((one, other) => (one.key < other.key ? 1 : -1))
  }
}
