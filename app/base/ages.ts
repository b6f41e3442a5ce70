import { dayFrom, dayOf, daysBetween, partsOf, previousMonth, today, type Day, type WallTime } from './time.ts'

/** 29 February is 1 March in a common year. */
export function birthdayIn(year: number, birth: WallTime | Day): Day {
  const day = `${year}${birth.slice(4, 10)}`
  return isLeapDay(day) ? dayFrom(year, 2, 29) : day
}

const isLeapDay = (day: WallTime | Day) => day.slice(5, 10) === '02-29'

/** Whole years. */
export const getAgeYear = (birth: WallTime | Day, date: WallTime | Day = today()) =>
  partsOf(date).year - partsOf(birth).year - Number(date.slice(5, 10) < birth.slice(5, 10))

/** Months begun on the calendar, whatever the day. */
export const getAgeMonth = (birth: WallTime | Day, date: WallTime | Day = today()) =>
  (partsOf(date).year - partsOf(birth).year) * 12 + partsOf(date).month - partsOf(birth).month

export const getAgeWeek = (birth: WallTime | Day, date: WallTime | Day = today()) =>
  Math.floor(daysBetween(birth, date) / 7)

/** Who was born on a 31st turns a month older on the last day of a shorter month, but nobody a year before his birthday. */
export function getDisplayAge(birth: WallTime | Day, date: WallTime | Day = today()) {
  const months = getAgeMonth(birth, date)
  const days = partsOf(date).day - partsOf(birth).day
  if (days >= 0) return split(months, days)
  const { daysInMonth } = partsOf(previousMonth(date))
  const turned = isLeapDay(birth) ? 29 : Math.min(partsOf(birth).day, daysInMonth)
  return split(months - 1, partsOf(date).day + daysInMonth - turned)
}

const split = (months: number, days: number) => ({
  years: Math.floor(months / 12),
  months: months - Math.floor(months / 12) * 12,
  days,
})

/** Empty before the birth. */
export function getDisplayAgeTitle(birth: WallTime | Day, { now = today() as WallTime | Day } = {}) {
  if (dayOf(now) < dayOf(birth)) return ''
  const { years, months, days } = getDisplayAge(birth, now)
  if (years !== 0) return `${years} 岁 ${months}个月 ${days} 天`
  return months !== 0 ? `${months} 个月零 ${days} 天` : `出生第 ${days || 1} 天`
}
