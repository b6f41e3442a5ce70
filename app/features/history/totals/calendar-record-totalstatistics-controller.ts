/*
 * Counts a calendar's entries by type and keeps the sorted list current. A live query on the
 * records feeds the list, and turning to another calendar replaces that query with a new one.
 */
import type { DbApps } from '#app/data/apps/db-apps.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { BaseController } from '#app/kit/controller.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { countEntries } from '#app/services/records/entry-counts.ts'
import { liveQuery } from '#app/store/live-query.ts'
import { historyTypes } from '../day/history-types.ts'

interface StatisticsItem {
  app: DbApps
  count: number
}

/** How often the calendar has each type of record, the most frequent first. */
export class CalendarRecordTotalstatisticsController extends BaseController {
  items: readonly StatisticsItem[] = []
  counting?: FollowedRows

  override onInit() {
    this.loadDbCount()
    this.addEver(() => this.current, () => this.loadDbCount())
  }

  private loadDbCount() {
    // Without this the former calendar's query would go on writing to items.
    this.drop(this.counting)
    const types = historyTypes()
    const count = () => countEntries(this.currentCalendar, types)
    const show = (counts: ReadonlyMap<string, number>) => {
      // A type without entries stays in the list with 0: counts of 3, none and 7 give 7, 3, 0.
      const items = types.map((app) => ({ app, count: counts.get(app.formName) ?? 0 }))
      this.items = items.sort((one, other) => other.count - one.count)
    }
    this.counting = this.own(new FollowedRows(() => liveQuery([dbMenstruations], count, show)))
  }
}
