import { preload, toNamed } from '#app/kit/navigation/routes.ts'
import { historyTypes } from '../day/history-types.ts'
import { CalendarRecordTotalstatisticsController } from '../totals/calendar-record-totalstatistics-controller.ts'
import { DayPagesController } from './day-pages-controller.ts'

/** What the family recorded, day by day, and how much of it there is in all. */
export class CalendarRecordController extends DayPagesController {
  override onReady() {
    preload('/home/menstruation/menstruation-form')
  }

  get types() {
    return historyTypes()
  }

  get overview() {
    return this.findController(CalendarRecordTotalstatisticsController)
  }

  addButtonClick() {
    const given = this.copyArgument({ selectedDate: this.days.value })
    return toNamed('/home/menstruation/menstruation-form', { prevController: this, arguments: given })
  }
}
