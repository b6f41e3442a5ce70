/*
 * Puts lunar dates into Chinese words by looking up single characters by position. Years run
 * through 10 stems and 12 branches at once, both counted from year 4.
 */
import type { Lunar } from './lunar.ts'

const stems = '甲乙丙丁戊己庚辛壬癸'
const branches = '子丑寅卯辰巳午未申酉戌亥'
const animals = '鼠牛虎兔龙蛇马羊猴鸡狗猪'
const digits = '一二三四五六七八九十'

/** 正 for month 1 … 冬, 腊 for 11 and 12. */
export const lunarMonthNames = [...'正二三四五六七八九十冬腊']

/** 初一 … 初十, 十一 … 二十, 廿一 … 三十; nothing beyond. */
export function getChinaDayString(day: number) {
  if (day < 1 || day > 30) return ''
  // The general rule below would give 十十 for 20 and 廿十 for 30. It does fit 10 (初十) and 21 (廿一).
  if (day === 20 || day === 30) return `${digits[day / 10 - 1]}十`
  return '初十廿'[Math.floor((day - 1) / 10)]! + digits[(day - 1) % 10]
}

/** 甲辰 for 2024. */
const cyclicalYearString = (year: number) =>
  stems[modulo(year - 4, 10)]! + branches[modulo(year - 4, 12)]

/**
 * For 2024, 2020 modulo 12 is 4, which is 龙.
 */
export const animalsYearString = (year: number) => animals[modulo(year - 4, 12)]!

/**
 * The remainder in JavaScript takes the sign of `value`; adding `by` keeps the index from 0 to
 * `by` - 1 for years before 4 too.
 */
const modulo = (value: number, by: number) => ((value % by) + by) % by

export const lunarMonthString = ({ month }: Lunar) => lunarMonthNames[month - 1]!

export const lunarDayString = ({ day }: Lunar) => getChinaDayString(day)

/** 甲辰 龙 2024年正月初一日 */
export const lunarFullDateString = (lunar: Lunar) =>
  `${cyclicalYearString(lunar.year)} ${animalsYearString(lunar.year)} ${lunar.year}年` +
  `${lunarMonthString(lunar)}月${lunarDayString(lunar)}日`

/** 甲辰 龙 年 正月初一 */
export const lunarYearString = (lunar: Lunar) =>
  `${cyclicalYearString(lunar.year)} ${animalsYearString(lunar.year)} 年 ${lunarMonthString(lunar)}月${lunarDayString(lunar)}`
