/*
 * Turns a stored time into a rough Chinese phrase for how long ago it was, measured against the
 * shared clock. The age passes from seconds to minutes to days, and the first limit it stays below
 * picks the wording.
 */
import { clock } from './clock.ts'
import { fromEpoch, millisecondsBetween, type Day, type WallTime } from './time.ts'

export const NimbraZhCnMessages = {
  lessThanOneMinute: '刚刚',
  aboutAMinute: '约1分钟',
  minutes: (count: number) => `${count} 分`,
  aboutAnHour: '约1小时',
  hours: (count: number) => `约 ${count} 小时`,
  aDay: '约1天',
  days: (count: number) => `约 ${count} 日`,
  aboutAMonth: '约1个月',
  months: (count: number) => `约 ${count} 月`,
  aboutAYear: '约1年',
  years: (count: number) => `约 ${count} 年`,
  suffixAgo: '前',
}

/** 刚刚, 5 分前, 约 3 小时前 … */
export function timeAgo(time: WallTime | Day) {
  // A time in the future gives a negative number, which is below 45 and so reads as 刚刚.
  const seconds = millisecondsBetween(time, fromEpoch(clock.now())) / 1000
  const messages = NimbraZhCnMessages
  // The suffix binds to the second branch alone: 刚刚 stands without 前.
  return seconds < 45 ? messages.lessThanOneMinute : describe(seconds / 60) + messages.suffixAgo
}

function describe(minutes: number) {
  const messages = NimbraZhCnMessages
  if (minutes < 1.5) return messages.aboutAMinute
  if (minutes < 45) return messages.minutes(Math.round(minutes))
  if (minutes < 90) return messages.aboutAnHour
  // Rounding comes after the limit, so 23.6 hours still read as 24 小时, not as a day.
  if (minutes < 24 * 60) return messages.hours(Math.round(minutes / 60))
  return describeDays(minutes / 60 / 24)
}

function describeDays(days: number) {
  const messages = NimbraZhCnMessages
  if (days < 2) return messages.aDay
  if (days < 30) return messages.days(Math.round(days))
  if (days < 60) return messages.aboutAMonth
  if (days < 365) return messages.months(Math.round(days / 30))
  // 729 days are still about one year; 1100 / 365 is 3.01 and gives 3.
  return days < 2 * 365 ? messages.aboutAYear : messages.years(Math.round(days / 365))
}
