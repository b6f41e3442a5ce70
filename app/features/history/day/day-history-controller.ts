import { compareTimes, today, type Day } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { openRecordForm, preloadRecordForm } from '#app/features/forms/index.ts'
import { BaseController } from '#app/kit/controller.ts'
import { FollowedRows } from '#app/kit/lists/more-rows.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { formRecordsOfDays, viewOfDay } from '#app/services/records/day-view.ts'
import { CalendarLogsItem } from './calendar-logs-item.ts'

/**
 * What was entered on a day, the last changed first. It follows every change, whoever makes it. On a phone abroad the
 * family's day may be tomorrow.
 */
export class DayHistoryController extends BaseController {
  day: Day = today()
  historyItems: readonly CalendarLogsItem[] = []
  reading?: FollowedRows

  override onReady() {
    preloadRecordForm()
  }

  /** Of these types alone. */
  show(day: Day, types: readonly DbApps[]) {
    this.drop(this.reading)
    Object.assign(this, { day, historyItems: [], reading: undefined })
    const formNames = types.map(({ formName }) => formName)
    const records = formRecordsOfDays(this.currentCalendar, day, day, formNames).sort('-updatedAt')
    this.reading = this.own(new FollowedRows(() => records.live((records) => (this.historyItems = itemsOf(records)))))
  }

  edit({ app }: CalendarLogsItem, record: DbMenstruation) {
    return openRecordForm(app, this.day, this.currentCalendar, record)
  }

  /** Takes away all that the day has of the type. */
  async deleteAppValue({ app }: CalendarLogsItem) {
    const records = await formRecordsOfDays(this.currentCalendar, this.day, this.day, [app.formName]).find()
    return saveChange(records, () => records.forEach((record) => (record.isDelete = true)))
  }
}

function itemsOf(records: readonly DbMenstruation[]) {
  const items = [...viewOfDay(records).values()].map((entered) => new CalendarLogsItem(entered))
  return items.sort((one, other) => compareTimes(other.lastDateFormat, one.lastDateFormat))
}
