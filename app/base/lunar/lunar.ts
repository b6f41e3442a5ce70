import { add, daysBetween, type Day, type WallTime } from '../time.ts'
import { lunarYears } from './table.ts'

/** A date of the Chinese calendar; 2-30 exists there, so it is never held as a day or a time. */
export interface Lunar {
  year: number
  /** 1 to 12; a leap month has the number of the month it follows. */
  month: number
  day: number
  isLeap: boolean
}

interface LunarMonth {
  month: number
  isLeap: boolean
  days: 29 | 30
}

const firstYear = 1888
const firstDay: Day = '1888-02-12'

/** The year's 12 or 13 months in order; none outside 1888 to 2111. */
export function lunarMonths(year: number): LunarMonth[] {
  const bits = lunarYears[year - firstYear]
  if (bits === undefined) return []
  const leap = bits >> 13
  return Array.from({ length: leap ? 13 : 12 }, (_, index) => ({
    month: leap && index >= leap ? index : index + 1,
    isLeap: leap > 0 && index === leap,
    days: (bits >> (12 - index)) & 1 ? 30 : 29,
  }))
}

const countDays = (months: LunarMonth[]) => months.reduce((sum, { days }) => sum + days, 0)

/** For each year, and the one after the last, the days from `firstDay` to its new year. */
const newYears = lunarYears.reduce(
  (starts, _, index) => [...starts, starts.at(-1)! + countDays(lunarMonths(firstYear + index))],
  [0],
)

export function solarToLunar(time: WallTime | Day): Lunar | undefined {
  const days = daysBetween(firstDay, time)
  const index = newYears.findLastIndex((start) => start <= days)
  const year = firstYear + index
  let day = days - (newYears[index] ?? 0) + 1
  for (const { month, isLeap, days } of lunarMonths(year)) {
    if (day <= days) return { year, month, day, isLeap }
    day -= days
  }
  return undefined
}

/** A leap month that the year lacks is its namesake; a 30th that the month lacks is the day after its 29th. */
export function lunarToSolar({ year, month, day, isLeap }: Lunar): Day | undefined {
  const months = lunarMonths(year)
  const first = months.findIndex((one) => one.month === month)
  if (first < 0) return undefined
  const before = months.slice(0, isLeap && months[first + 1]?.isLeap ? first + 1 : first)
  return add(firstDay, { days: newYears[year - firstYear]! + countDays(before) + day - 1 })
}

/**
 * The next day, later than this one, with the lunar month and day of a birth. Who was born in a leap month has his
 * birthday in the regular one, and the 30th of a short month is its last day.
 */
export function nextLunarBirthday(birth: WallTime | Day, date: WallTime | Day): Day | undefined {
  const born = solarToLunar(birth)
  const now = solarToLunar(date)
  if (!born || !now) return undefined
  const birthdays = [now.year, now.year + 1].map((year) => lunarDayIn(year, born))
  return birthdays.find((day) => day !== undefined && daysBetween(date, day) > 0)
}

function lunarDayIn(year: number, { month, day }: Lunar) {
  const length = lunarMonths(year).find((one) => one.month === month)?.days ?? 0
  return lunarToSolar({ year, month, day: Math.min(day, length), isLeap: false })
}
