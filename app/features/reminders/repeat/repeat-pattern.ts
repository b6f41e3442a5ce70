/*
 * Turns a stored repeat rule into a pattern in which each field has a value, and writes an edited
 * pattern back into a rule. On the way in, gaps are filled from the event's date. On the way out,
 * the unit, the interval and both skip flags are written, and then only the fields of the chosen
 * unit and mode. Lists are copied on reading, so changing a pattern's lists leaves the rule alone
 * until it is written.
 */
import { monthDayOf, numberOfDay, weekdayOf } from '#app/base/day-numbers.ts'
import type { Day, WallTime } from '#app/base/time.ts'
import { MonthMode, YearMode, type RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { RepeatUnit } from '#app/data/events/repeat/repeat-unit.ts'

/** A repetition as it is built by hand: every field has a value, whichever of them counts. */
export interface RepeatPattern {
  customUnit: RepeatUnit
  interval: number
  weekdays: number[]
  monthMode: number
  monthDays: number[]
  /** 1 to 5, or -1 for the last one. */
  weekOfMonth: number
  weekdayOfMonth: number
  /** 1 is the first workday, 0 the last. */
  monthWorkDay: number
  yearMode: number
  yearMonth: number
  yearDays: number[]
  /**
   * Counted within `yearMonth`: without a stored number, the 15th gives 3.
   */
  yearWeekNumber: number
  yearWeekday: number
  skipHolidays: boolean
  skipWeekends: boolean
}

const customUnits: readonly RepeatUnit[] = [RepeatUnit.day, RepeatUnit.week, RepeatUnit.month, RepeatUnit.year]

/** The stored pattern; what the rule leaves open follows from the event's date. */
export function patternOf(rule: RepeatAttribute, aim: WallTime | Day): RepeatPattern {
  const { month, day } = monthDayOf(aim)
  const weekday = weekdayOf(numberOfDay(aim))
  // Days 1 to 7 are the first of their weekday, 8 to 14 the second: the 15th gives ceil(15 / 7) =
  // 3, and days from the 29th on give 5.
  const nth = Math.ceil(day / 7)
  // Only the first pair of the first map counts. Its key is a string, so both halves are made
  // numbers: { '-1': 5 } gives -1 and 5. Without a pair, the date's own place and weekday stand
  // in.
  const [weekOfMonth = nth, weekdayOfMonth = weekday] = Object.entries(rule.monthWeek[0] ?? {})[0]?.map(Number) ?? []
  return {
    customUnit: customUnits.includes(rule.unit) ? rule.unit : RepeatUnit.day,
    interval: rule.interval,
    weekdays: or(rule.week, [weekday]),
    monthMode: rule.monthMode ?? (rule.isMonthByWeekday ? MonthMode.byWeekday : MonthMode.byDate),
    monthDays: or(rule.day, [day]),
    weekOfMonth,
    weekdayOfMonth,
    monthWorkDay: rule.workdayPosition ?? 1,
    yearMode: rule.isYearByWeekday ? YearMode.byWeekday : YearMode.byDate,
    yearMonth: rule.yearMonth ?? month,
    yearDays: or(rule.day, [day]),
    yearWeekNumber: rule.yearWeekNumber ?? nth,
    yearWeekday: rule.yearWeek ?? weekday,
    skipHolidays: rule.skipStatutoryHolidays ?? false,
    skipWeekends: rule.skipWorkDay ?? false,
  }
}

const or = (list: readonly number[], otherwise: number[]) => (list.length ? [...list] : otherwise)

/** Where a weekday or a workday is asked for, nobody can mean the weekend. */
export function maySkipWeekends({ customUnit, monthMode, yearMode }: RepeatPattern) {
  if (customUnit === RepeatUnit.month) return monthMode === MonthMode.byDate
  return customUnit !== RepeatUnit.year || yearMode === YearMode.byDate
}

/** Writes what belongs to the pattern's unit and mode; the rest of the rule stays. */
export function writePattern(rule: RepeatAttribute, pattern: RepeatPattern) {
  const { customUnit: unit, interval: value, skipHolidays, skipWeekends } = pattern
  const skips = { skipStatutoryHolidays: skipHolidays, skipWorkDay: skipWeekends && maySkipWeekends(pattern) }
  // Fields of other units stay behind: a weekly rule that turns monthly keeps its `week`.
  Object.assign(rule, { unit, value, ...skips, ...ownFields(pattern) })
  // `patternOf` reads `interval`, so the stored value is brought in line with what will be read.
  rule.value = rule.interval
  return rule
}

function ownFields(pattern: RepeatPattern): Partial<RepeatAttribute> {
  switch (pattern.customUnit) {
    case RepeatUnit.week:
      return { week: pattern.weekdays }
    case RepeatUnit.month:
      return { monthMode: pattern.monthMode, ...monthFields(pattern) }
    case RepeatUnit.year:
      return { yearMode: pattern.yearMode, yearMonth: pattern.yearMonth, ...yearFields(pattern) }
  }
  return {}
}

function monthFields(pattern: RepeatPattern): Partial<RepeatAttribute> {
  if (pattern.monthMode === MonthMode.byDate) return { day: pattern.monthDays }
  if (pattern.monthMode === MonthMode.byWorkday) return { workdayPosition: pattern.monthWorkDay }
  // Any mode that is left counts as by weekday. The place becomes the map's key, 5 under '-1' for
  // the last Friday.
  return { monthWeek: [{ [pattern.weekOfMonth]: pattern.weekdayOfMonth }] }
}

const yearFields = ({ yearMode, yearDays, yearWeekNumber, yearWeekday }: RepeatPattern): Partial<RepeatAttribute> =>
  yearMode === YearMode.byDate ? { day: yearDays } : { yearWeekNumber, yearWeek: yearWeekday }
