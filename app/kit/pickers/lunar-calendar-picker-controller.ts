import { shallowReactive } from 'vue'
import { lunarMonths, solarToLunar, type Lunar } from '#app/base/lunar/lunar.ts'
import { today } from '#app/base/time.ts'

/**
 * A lunar date that is being chosen. It always exists: the 30th of a short month becomes its 29th. A leap month can't
 * be chosen, but whoever looks at a day in one and confirms it keeps it.
 */
export class LunarCalendarPickerController {
  year: number
  month: number
  day: number
  private isLeap: boolean

  constructor({ year, month, day, isLeap }: Lunar = solarToLunar(today())!) {
    this.year = year
    this.month = month
    this.day = day
    this.isLeap = isLeap
    return shallowReactive(this)
  }

  get monthDays() {
    return lunarMonths(this.year).find(({ month, isLeap }) => month === this.month && isLeap === this.isLeap)!.days
  }

  setYear(year: number) {
    this.choose({ year })
  }

  setMonth(month: number) {
    this.choose({ month })
  }

  setDay(day: number) {
    this.choose({ day })
  }

  get selectDate(): Lunar {
    const { year, month, day, isLeap } = this
    return { year, month, day, isLeap }
  }

  private choose(chosen: Partial<Lunar>) {
    Object.assign(this, { isLeap: false }, chosen)
    this.day = Math.min(this.day, this.monthDays)
  }
}
