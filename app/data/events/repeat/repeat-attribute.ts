import { toEnum } from '#app/base/enums.ts'
import { clearNullValue, isJsonMap, toBoolean, toInteger, toList, type JsonMap } from '#app/base/json.ts'
import { atTimeOfDay, getTimeOfDay, toHHMM, toTimeOfDay, type TimeOfDay } from '#app/base/time-of-day.ts'
import { add, now, parseTime, timeZero, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import { RepeatUnit } from './repeat-unit.ts'

/** The n-th weekday of a month: `{ 2: 3 }` is its second Wednesday, `{ '-1': 5 }` its last Friday. */
type MonthWeek = Record<number, number>

export const MonthMode = { byDate: 0, byWeekday: 1, byWorkday: 2 } as const
export const YearMode = { byDate: 0, byWeekday: 1 } as const

/** For what has no time of day. */
export const morning: TimeOfDay = { hour: 9, minute: 0 }

/** When an event comes again, and when its owner is reminded of it. */
export class RepeatAttribute {
  static readonly typeName = 'RepeatAttribute'
  unit: RepeatUnit = RepeatUnit.none
  /** Every so many units; whatever is no whole number from 1 counts as 1. */
  value?: number
  /** The time of day of all occurrences; midnight means that none was chosen. */
  eventTime?: WallTime
  /** The end of the repetition; a one-off event is reminded of then, too. */
  deadTime?: WallTime
  closeRemind = false
  continuousReminder?: boolean
  /** Milliseconds before each occurrence. */
  advanceRemindTime: number[] = []
  /** Further reminders on the day of each occurrence. */
  specificRemindTimes: TimeOfDay[] = []
  /** For occurrences without a time of day. */
  periodicTimeOfDay?: TimeOfDay
  week: number[] = []
  /** Days of the month, or of `yearMonth`. */
  day: number[] = []
  monthWeek: MonthWeek[] = []
  monthMode?: number
  /** 1 is the month's first workday, anything else its last. */
  workdayPosition?: number
  yearMonth?: number
  yearMode?: number
  yearWeekNumber?: number
  yearWeek?: number
  skipStatutoryHolidays?: boolean
  /** Leaves out the weekends. */
  skipWorkDay?: boolean

  static of(values: Partial<RepeatAttribute>) {
    return Object.assign(new RepeatAttribute(), values)
  }

  static fromJson(json: JsonMap) {
    return RepeatAttribute.of({
      unit: toEnum(json.unit, RepeatUnit) ?? RepeatUnit.none,
      value: integer(json, 'value'),
      eventTime: time(json, 'event_time'),
      deadTime: time(json, 'dead_time'),
      closeRemind: toBoolean(json.close_remind) ?? false,
      continuousReminder: toBoolean(json.continuous_reminder),
      advanceRemindTime: integers(json, 'advance_remind_time'),
      specificRemindTimes: toList(json.specific_remind_times, (element) => toTimeOfDay(element, getTimeOfDay(now()))!),
      periodicTimeOfDay: isJsonMap(json.periodic_time_of_day) ? toTimeOfDay(json.periodic_time_of_day) : undefined,
      week: integers(json, 'week'),
      day: integers(json, 'day'),
      monthWeek: toList(json.month_week, readMonthWeek),
      monthMode: integer(json, 'month_mode'),
      workdayPosition: integer(json, 'workday_position'),
      yearMonth: integer(json, 'year_month'),
      yearMode: integer(json, 'year_mode'),
      yearWeekNumber: integer(json, 'year_week_number'),
      yearWeek: integer(json, 'year_week'),
      skipStatutoryHolidays: toBoolean(json.skip_statutory_holidays),
      skipWorkDay: toBoolean(json.skip_work_day),
    })
  }

  toJson(): JsonMap {
    return clearNullValue({
      unit: this.unit,
      close_remind: this.closeRemind,
      value: this.value,
      week: this.week,
      day: this.day,
      specific_remind_times: this.specificRemindTimes.map(toHHMM),
      advance_remind_time: this.advanceRemindTime.map(Math.trunc),
      continuous_reminder: this.continuousReminder,
      month_week: this.monthWeek,
      month_mode: this.monthMode,
      workday_position: this.workdayPosition,
      year_month: this.yearMonth,
      year_mode: this.yearMode,
      year_week_number: this.yearWeekNumber,
      year_week: this.yearWeek,
      skip_statutory_holidays: this.skipStatutoryHolidays,
      skip_work_day: this.skipWorkDay,
      periodic_time_of_day: this.periodicTimeOfDay,
      event_time: this.eventTime,
      dead_time: this.deadTime,
    })
  }

  /** For editors: nothing of it is the event's own until it is given back. */
  copy() {
    return RepeatAttribute.fromJson(this.toJson())
  }

  get interval() {
    return Number.isSafeInteger(this.value) && this.value! >= 1 ? this.value! : 1
  }

  /** Stored rules may lack the mode: then it shows in what was filled in. */
  get isMonthByWeekday() {
    return this.monthMode === undefined
      ? this.monthWeek.length > 0 && this.day.length === 0
      : this.monthMode === MonthMode.byWeekday
  }

  get isYearByWeekday() {
    return this.yearMode === undefined
      ? this.yearWeek !== undefined && this.day.length === 0
      : this.yearMode !== YearMode.byDate
  }

  setRepeatEmpty() {
    const { day, week, monthWeek, value, yearMonth, yearWeekNumber, yearWeek } = new RepeatAttribute()
    Object.assign(this, { unit: RepeatUnit.none, day, week, monthWeek, value, yearMonth, yearWeekNumber, yearWeek })
  }

  isSetRemindTime() {
    return hasTimeOfDay(this.eventTime)
  }

  /** The event time as editors show it: a date without a time of day is meant for the morning. */
  getEventTime(): WallTime {
    if (!this.eventTime) return now()
    return this.isSetRemindTime() ? this.eventTime : atTimeOfDay(this.eventTime, morning)
  }

  isEmptyDeadTime() {
    return !this.deadTime || this.deadTime === timeZero
  }

  /** The last reminder that is certain; none when the owner isn't reminded at all. */
  getMaxDateTime(): WallTime | undefined {
    if (this.closeRemind) return undefined
    if (!this.isEmptyDeadTime()) return this.deadTime
    return this.unit === RepeatUnit.none ? this.eventTime : add(now(), { days: 30 })
  }
}

registerType(RepeatAttribute)

export const hasTimeOfDay = (time: WallTime | undefined) => time !== undefined && time.slice(11, 16) !== '00:00'

/** What can't be read must not be lost by the next save. */
function known<T>(json: JsonMap, key: string, value: T | undefined) {
  if (value === undefined && (json[key] ?? null) !== null) throw new TypeError(`"${key}" of a repetition can't be read`)
  return value
}

const integer = (json: JsonMap, key: string) => known(json, key, toInteger(json[key]))
const time = (json: JsonMap, key: string) => known(json, key, parseTime(json[key]))
const integers = (json: JsonMap, key: string) => toList(json[key], (value) => integer({ [key]: value }, key)!)

const readMonthWeek = (entry: unknown): MonthWeek =>
  Object.fromEntries(Object.entries(isJsonMap(entry) ? entry : {}).map(([nth, weekday]) => [nth, Number(weekday)]))
