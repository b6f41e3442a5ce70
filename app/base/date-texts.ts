import { toPadLeft } from './numbers.ts'
import { shownToday } from './shown-today.ts'
import {
  add,
  type Day,
  dayStart,
  isSameDay,
  isSameMonth,
  isSameYear,
  mondayOf,
  monthStart,
  partsOf,
  type WallTime,
} from './time.ts'

/** From Monday to Sunday. */
export const weekdayNames = '一二三四五六日'

/** Patterns of yyyy yy M d H h m s (doubled: two digits) and E for 周一; all else stands for itself. */
export function toFormat(time: WallTime | Day, pattern: string) {
  const { year, month, day, hour, minute, second } = partsOf(time)
  const parts: Record<string, number> = {
    M: month,
    d: day,
    H: hour,
    h: hour % 12 || 12,
    m: minute,
    s: second,
  }
  return pattern.replace(/yyyy|yy|E|([MdHhms])\1?/g, (symbol) => {
    if (symbol === 'E') return `周${weekString(time)}`
    if (symbol[0] === 'y') return String(year).padStart(4, '0').slice(-symbol.length)
    return symbol.length === 2 ? toPadLeft(parts[symbol[0]!]!) : String(parts[symbol]!)
  })
}

/** 一 for Monday … 日 for Sunday. */
export const weekString = (time: WallTime | Day) => weekdayNames[partsOf(time).dayOfWeek - 1]!

/** The row, from 1, in which a month's calendar shows the day. */
export function getWeekOfMonth(time: WallTime | Day) {
  return Math.ceil((partsOf(monthStart(time)).dayOfWeek + partsOf(time).day - 1) / 7)
}

export const weekOfMonthString = (time: WallTime | Day) => weekdayNames[getWeekOfMonth(time) - 1]!

export function toDisplayTime(time: WallTime | Day) {
  const day = shownToday()
  if (isSameDay(time, day)) return toFormat(time, 'HH:mm')
  return toFormat(time, isSameYear(time, day) ? 'MM月dd日' : 'yyyy年MM月dd日')
}

/** Leaves out what the time has in common with the reference. */
export function toSimpleTime(time: WallTime | Day, reference: WallTime | Day) {
  if (isSameDay(time, reference)) return toFormat(time, 'HH:mm')
  if (isSameMonth(time, reference)) return toFormat(time, 'd日 HH:mm')
  return toFormat(time, isSameYear(time, reference) ? 'M月d日 HH:mm' : 'yyyy年M月d日 HH:mm')
}

type Age = 'today' | 'yesterday' | 'week' | 'month' | 'other'

function ageOf(time: WallTime | Day): Age {
  const day = shownToday()
  if (isSameDay(time, day)) return 'today'
  if (isSameDay(time, add(day, { days: -1 }))) return 'yesterday'
  if (time > day) return 'other'
  if (time > dayStart(mondayOf(day))) return 'week'
  return time > dayStart(monthStart(day)) ? 'month' : 'other'
}

export function getFeedTime(time: WallTime | Day, { isShowMonth = true } = {}) {
  const patterns = {
    today: '今天 HH:mm',
    yesterday: '昨天 HH:mm',
    week: 'E HH:mm',
    month: 'd日 HH:mm',
    other: isShowMonth ? 'MM月dd日 HH:mm' : 'dd日 HH:mm',
  }
  return toFormat(time, patterns[ageOf(time)])
}

export function getGroupTime(time: WallTime | Day) {
  const patterns = { today: '今天', yesterday: '昨天', week: '本周', month: '本月', other: 'yyyy年MM月' }
  return toFormat(time, patterns[ageOf(time)])
}

const constellations = [
  ['01-20', '水瓶座'],
  ['02-19', '双鱼座'],
  ['03-21', '白羊座'],
  ['04-20', '金牛座'],
  ['05-21', '双子座'],
  ['06-21', '巨蟹座'],
  ['07-23', '狮子座'],
  ['08-23', '处女座'],
  ['09-23', '天秤座'],
  ['10-24', '天蝎座'],
  ['11-22', '射手座'],
  ['12-22', '摩羯座'],
] as const

/** The zodiac sign; each begins on the day beside it. */
export const calculateConstellation = (time: WallTime | Day) =>
  constellations.findLast(([first]) => first <= time.slice(5, 10))?.[1] ?? '摩羯座'
