/*
 * Turns a repeat rule into the short Chinese texts that a page shows for its start, its end, its
 * advance reminders and its interval. getAlertTitle chooses the part, and the other functions
 * build it from the rule's fields alone, without changing the rule. Where a part isn't set, the
 * caller's default mostly takes its place. Starts and ends are worded relative to now(), so the
 * same rule can read differently on another day.
 */
import type { EnumOf } from '#app/base/enums.ts'
import { monthDayOf, numberOfDay, weekdayOf } from '#app/base/day-numbers.ts'
import { toFormat, weekdayNames } from '#app/base/date-texts.ts'
import { toChineseHHMM } from '#app/base/durations.ts'
import { toHHMM } from '#app/base/time-of-day.ts'
import { dayEnd, daysBetween, isSameDay, isSameYear, now, sundayOf, timeZero, type WallTime } from '#app/base/time.ts'
import { MonthMode, type RepeatAttribute } from './repeat-attribute.ts'
import { RepeatUnit } from './repeat-unit.ts'

export const AlertTitleType = {
  eventTime: 'eventTime',
  deadTime: 'deadTime',
  advanceRemindTime: 'advanceRemindTime',
  repeatInterval: 'repeatInterval',
} as const
export type AlertTitleType = EnumOf<typeof AlertTitleType>

interface TitleOptions {
  defaultValue?: string
  /** Follows the event time. */
  eventTimeSuffix?: string
}

/**
 * One day in milliseconds, the unit in which advance reminders are given.
 */
const dayLength = 86_400_000

/**
 * Weekdays count from 1, so 1 takes the first name. A number outside the list gives an empty text
 * instead of "undefined".
 */
const weekdayName = (weekday: number) => weekdayNames[weekday - 1] ?? ''

/** How one part of a rule reads on a page. */
export function getAlertTitle(rule: RepeatAttribute, type: AlertTitleType, options: TitleOptions = {}): string {
  const { defaultValue = '', eventTimeSuffix = '提醒我' } = options
  switch (type) {
    case AlertTitleType.eventTime:
      return withSuffix(eventTimeTitle(rule, defaultValue), eventTimeSuffix, defaultValue)
    case AlertTitleType.deadTime:
      // An end at timeZero reads as "no end", and the word for "due" would make no sense behind
      // it.
      return withSuffix(deadTimeTitle(rule, defaultValue), rule.deadTime === timeZero ? '' : '到期', defaultValue)
    case AlertTitleType.advanceRemindTime:
      // The joined text is empty, not undefined, when there are no reminders, so only || reaches
      // the default here.
      return remindersTitle(rule) || defaultValue
    case AlertTitleType.repeatInterval:
      return getRepeatIntervalTitle(rule, defaultValue)
  }
}

/**
 * An empty title or suffix leaves the title as it is. "今天 10:00" with "提醒我" becomes "今天 10:00
 * 提醒我", while the default text never gets the suffix words.
 */
const withSuffix = (title: string, suffix: string, defaultValue: string) =>
  suffix && title ? `${title} ${title === defaultValue ? '' : suffix}` : title

function remindersTitle(rule: RepeatAttribute) {
  const times = rule.specificRemindTimes.map(toHHMM)
  const advances = getMultAdvanceRemindTimeTitle(rule)
  return [...(times.length ? [`当天${times.join('，')}`] : []), ...(advances ? [advances] : [])].join('，')
}

/** 每2周 一，三 */
export function getRepeatIntervalTitle(rule: RepeatAttribute, defaultValue = ''): string {
  const { unit, interval } = rule
  switch (unit) {
    case RepeatUnit.none:
      return defaultValue
    case RepeatUnit.day:
      return per(interval, '天')
    case RepeatUnit.week:
      return weekTitle(rule)
    case RepeatUnit.month:
      return monthTitle(rule, defaultValue)
    case RepeatUnit.year:
      return yearTitle(rule, defaultValue)
    case RepeatUnit.workDay:
      return interval === 1 ? '工作日(周一至周五)' : per(interval, '个工作日')
    case RepeatUnit.statutoryWorkDay:
      return interval === 1 ? '法定工作日' : per(interval, '个法定工作日')
    case RepeatUnit.ebbinghaus:
      return '艾宾浩斯记忆法'
    case RepeatUnit.custom:
      return '自定义'
    case RepeatUnit.hour:
    case RepeatUnit.minute:
      return ''
  }
}

/**
 * An interval of 1 is left unsaid: 1 gives 每天, 3 gives 每3天.
 */
const per = (interval: number, unit: string) => `每${interval === 1 ? '' : interval}${unit}`

function weekTitle({ interval, week, eventTime }: RepeatAttribute) {
  // A weekly rule without chosen weekdays repeats on that of its event. With neither, only the
  // interval is shown.
  const weekdays = week.length || !eventTime ? week : [weekdayOf(numberOfDay(eventTime))]
  const names = weekdays.map(weekdayName).join('，')
  // The space keeps the weekdays apart from a counted interval, as in "每2周 一，三". With an interval
  // of 1 they follow directly: "每周一，三".
  return `${per(interval, '周')}${interval > 1 && names ? ' ' : ''}${names}`
}

function monthTitle(rule: RepeatAttribute, defaultValue: string) {
  const { interval, monthWeek, monthMode, workdayPosition, eventTime } = rule
  const month = per(interval, '月')
  if (rule.isMonthByWeekday) {
    // Each entry maps which one of the month to a weekday, and Object.entries gives the keys as
    // text, hence the Number() below. { '-1': 5 } becomes -1 and 5, the last of the fifth weekday.
    const entries = monthWeek.flatMap((entry) => Object.entries(entry))
    return entries.length ? `${month} ${entries.map(([nth, day]) => nthWeekday(Number(nth), day)).join('、')}` : defaultValue
  }
  if (monthMode === MonthMode.byWorkday) {
    if (workdayPosition === undefined) return defaultValue
    // Only 1 means the first workday; any other position that is set reads as the last.
    return `${month} ${workdayPosition === 1 ? '第一个工作日' : '最后一个工作日'}`
  }
  // Without chosen days the event's own day of the month counts.
  const days = rule.day.length || !eventTime ? rule.day : [monthDayOf(eventTime).day]
  return days.length ? `${month} ${days.join('、')} 日` : month
}

const nthWeekday = (nth: number, weekday: number) => `${nth === -1 ? '最后一' : `第${nth}`}个周${weekdayName(weekday)}`

function yearTitle(rule: RepeatAttribute, defaultValue: string) {
  const { interval, yearMonth, yearWeekNumber, yearWeek, eventTime } = rule
  const year = per(interval, '年')
  const own = eventTime ? monthDayOf(eventTime) : undefined
  // The rule's own month goes before the event's, and without both there is no date to show.
  const month = yearMonth ?? own?.month
  if (rule.isYearByWeekday) {
    if (!month || yearWeekNumber === undefined || yearWeek === undefined) return defaultValue
    return `${year}${month}月${nthWeekday(yearWeekNumber, yearWeek)}`
  }
  const days = rule.day.length || !own ? rule.day : [own.day]
  return month && days.length ? `${year} ${month} 月 ${days.join('、')} 日` : year
}

/** 准时，15分钟，提前1天，2天: "提前" stands before the first of the short ones and of those by days. */
export function getMultAdvanceRemindTimeTitle({ advanceRemindTime }: RepeatAttribute) {
  // sort() works in place, so it gets a copy; the rule's own list keeps its order.
  const sorted = [...advanceRemindTime].sort((one, other) => one - other)
  // "On time" counts among the short ones. For 0, 15 minutes, one day and two days the firsts are
  // 0 and one day, so the 15 minutes get no prefix.
  const firsts = [sorted.find((ahead) => ahead < dayLength), sorted.find((ahead) => ahead >= dayLength)]
  const titles = new Set(sorted.map((ahead) => getAdvanceRemindTimeTitle(ahead, { showPrefix: firsts.includes(ahead) })))
  return [...titles].filter((title, _, all) => !all.some((other) => other !== title && other.includes(title))).join('，')
}

export function getAdvanceRemindTimeTitle(ahead: number, { showPrefix = true } = {}) {
  if (!ahead) return '准时'
  const days = Math.floor(ahead / dayLength)
  // Rounded down to the largest unit that fits: 38 hours read as 1天, six days as 6天, ten days as
  // 1周. Below one day the hours and minutes are written out.
  const length = days > 6 ? `${Math.floor(days / 7)}周` : days > 0 ? `${days}天` : toChineseHHMM(ahead)
  return `${showPrefix ? '提前' : ''}${length}`
}

export function deadTimeTitle({ deadTime }: RepeatAttribute, defaultValue = ''): string {
  if (!deadTime) return defaultValue
  // This has to come before the check for past days, which would show timeZero as a date of long
  // ago.
  if (deadTime === timeZero) return '无截止日期'
  const today = now()
  // The end of the day is compared, so a deadline from earlier today still reads as today.
  if (dayEnd(deadTime) < today) return toFormat(deadTime, 'yyyy年M月d日')
  if (isSameDay(deadTime, today)) return '今天'
  const near = nearDay(deadTime)
  if (near) return near
  return isNextWeek(deadTime) ? toFormat(deadTime, '下周 M月d日 E') : toDay(deadTime)
}

export function eventTimeTitle({ eventTime }: RepeatAttribute, defaultValue = ''): string {
  if (!eventTime) return defaultValue
  const time = toFormat(eventTime, 'HH:mm')
  if (isSameDay(eventTime, now())) return `今天 ${time}`
  // nearDay gives undefined beyond the day after tomorrow and for past days, and then the wider
  // wordings get their turn.
  const day = nearDay(eventTime) ?? (isNextWeek(eventTime) ? toFormat(eventTime, 'M月d日 下E') : toDay(eventTime))
  return `${day} ${time}`
}

const toDay = (time: WallTime) => toFormat(time, isSameYear(time, now()) ? 'M月d日 E' : 'yyyy年M月d日 E')

/** 明天, 后天, and the weekday where another week has begun by then. */
function nearDay(time: WallTime) {
  // Any other distance than 1 or 2 finds nothing. Seen from a Saturday, Monday is 2 days away and
  // past Sunday's end, so its weekday is added.
  const name = { 1: '明天', 2: '后天' }[daysBetween(now(), time)]
  return name && `${name} ${time > dayEnd(sundayOf(now())) ? toFormat(time, '下E') : ''}`
}

/** Within seven days, from next Monday on. */
function isNextWeek(time: WallTime) {
  const days = daysBetween(now(), time)
  return days > 0 && days <= 7 && time > dayEnd(sundayOf(now()))
}
