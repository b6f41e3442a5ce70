import { shallowReactive } from 'vue'
import { lunarMonths, solarToLunar, type Lunar } from '#app/base/lunar/lunar.ts'
import { today } from '#app/base/time.ts'

/** A lunar date that is being chosen. It always exists: the 30th of a short month becomes its 29th. */
export class LunarCalendarPickerController {
  year: number
  month: number
  day: number

  constructor({ year, month, day }: Pick<Lunar, 'year' | 'month' | 'day'> = solarToLunar(today())!) {
    this.year = year
    this.month = month
    this.day = day
    this.keepDay()
    return shallowReactive(this)
  }

  get monthDays() {
    return lunarMonths(this.year).find(({ month }) => month === this.month)!.days
  }

  setYear(year: number) {
    this.year = year
    this.keepDay()
  }

  setMonth(month: number) {
    this.month = month
    this.keepDay()
  }

  setDay(day: number) {
    this.day = day
  }

  get selectDate(): Lunar {
    const { year, month, day } = this
    return { year, month, day, isLeap: false }
  }

  private keepDay() {
    this.day = Math.min(this.day, this.monthDays)
  }
}
