/*
 * Rates measurements of a made-up child and compares the text from rateGrowth, then checks the
 * reference curves themselves. Ages are given as weeks or months after a fixed birthday, so each
 * case picks its row in the tables through growthAge. The cases sit on both sides of the switch
 * from weeks to months after week 13, and around the limits of 2 and 3 deviations.
 */
import { expect, test } from 'vitest'
import { add } from '#app/base/time.ts'
import { AppsCalendarBabyCard } from '#app/data/calendar/baby-card.ts'
import { rateGrowth } from './rating.ts'
import { growthReferenceAt, type GrowthMeasure } from './reference.ts'

const birthday = '2024-01-05 09:30:00.000000'

interface Case {
  measure?: GrowthMeasure
  /**
   * Left out, the child is rated by the boys' table, but the sentence speaks of 宝宝.
   */
  sex?: '男' | '女'
  weeks?: number
  months?: number
  value: number
}

function rate({ measure = 'weight', sex, weeks = 0, months = 0, value }: Case) {
  const date = add(birthday, { weeks, months })
  return rateGrowth(AppsCalendarBabyCard.of({ babyBirthday: birthday, babySex: sex }), { measure, value, date })
}

test.each<[Case, string]>([
  [{ sex: '女', weeks: 0, value: 1.9 }, '异常 z: -3.39'],
  [{ sex: '女', weeks: 0, value: 3.3 }, '正常 z: 0.15'],
  [{ sex: '男', weeks: 0, value: 2.3 }, '偏低 z: -2.41'],
  [{ sex: '女', weeks: 13, value: 4.3 }, '偏低 z: -2.41'],
  [{ sex: '男', weeks: 13, value: 4.2 }, '异常 z: -3.42'],
  [{ value: 6.4, weeks: 13 }, '正常 z: 0.04'],
  [{ sex: '女', weeks: 14, value: 5.9 }, '正常 z: 0.07'],
  [{ sex: '女', weeks: 14, value: 7.9 }, '偏高 z: 2.40'],
  [{ sex: '男', weeks: 14, value: 4.7 }, '偏低 z: -2.53'],
  [{ sex: '女', months: 24, value: 8.5 }, '偏低 z: -2.53'],
  [{ sex: '男', months: 24, value: 8.2 }, '异常 z: -3.45'],
  [{ sex: '男', months: 24, value: 12.3 }, '正常 z: 0.11'],
  [{ sex: '女', months: 60, value: 12 }, '异常 z: -3.03'],
  [{ sex: '男', months: 60, value: 18.6 }, '正常 z: 0.11'],
  [{ sex: '男', months: 60, value: 25.6 }, '偏高 z: 2.41'],
  [{ measure: 'height', sex: '女', months: 24, value: 79.5 }, '正常 z: -1.93'],
  [{ measure: 'height', sex: '男', months: 59, value: 109.4 }, '正常 z: 0.00'],
])('%j is %s', (measured, rating) => {
  // Two spaces part the level and z from the sentence, which is tested separately below.
  expect(rate(measured).split('  ')[0]).toBe(rating)
})

// A weight is still rated at month 60, a height only up to 59. A value of 0 is turned away before
// any table is read.
test.each<[string, Case]>([
  ['before the birth', { weeks: -1, value: 3 }],
  ['in the 61st month', { months: 61, value: 18 }],
  ['in the 60th month for a height', { measure: 'height', months: 60, value: 109 }],
  ['without a weight', { value: 0 }],
])('nothing is said %s', (_, measured) => {
  expect(rate(measured)).toBe('')
})

test('the sentence names the lowest percentile above the measurement', () => {
  // 49.1 is the girls' median at birth. A line must lie strictly above the value, so P50 is passed
  // over and P75 is named.
  expect(rate({ measure: 'height', sex: '女', value: 49.1 })).toContain('身高位于P75这个百分位组')
  expect(rate({ measure: 'height', sex: '男', value: 49.1 })).toContain('同年龄的男童中')
  // No percentile line lies above 4.8, so the sentence is empty and only the two spaces remain.
  expect(rate({ sex: '女', value: 4.8 })).toBe('异常 z: 3.01  ')
  // The P01 text has no 女童 to replace, so even a girl is compared with 宝宝 here.
  expect(rate({ sex: '女', value: 1.9 })).toBe(
    '异常 z: -3.39  您的宝宝体重位于P01这个百分位组,这意味着在同年龄的宝宝中,您的宝宝的体重低于约99.9%的宝宝。您的宝宝体重处于同龄宝宝中的异常偏低水平。',
  )
})

// The fourth number of each row is the median. Values match exactly because at() rounds to one
// decimal. Where two rows share an age, as at month 24, growthReferenceAt takes the later one.
test.each<[GrowthMeasure, string, '周' | '月', number, number[]]>([
  ['height', '女', '周', 0, [43.6, 45.4, 47.3, 49.1, 51, 52.9, 54.7]],
  ['height', '女', '月', 24, [76, 79.3, 82.5, 85.7, 88.9, 92.2, 95.4]],
  ['height', '男', '月', 0, [44.2, 46.1, 48, 49.9, 51.8, 53.7, 55.6]],
  ['weight', '女', '月', 0, [2, 2.4, 2.8, 3.2, 3.7, 4.2, 4.8]],
  ['weight', '男', '周', 0, [2.1, 2.5, 2.9, 3.3, 3.9, 4.4, 5]],
])('the lines of %s for %s in %s %i are the published ones', (measure, sex, unit, age, lines) => {
  const reference = growthReferenceAt(measure, sex, { age, unit })!
  expect([-3, -2, -1, 0, 1, 2, 3].map((z) => reference.at(z))).toEqual(lines)
})
