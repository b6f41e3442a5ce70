/*
 * Turns one measurement into a line with a level, the z value and a sentence about the percentile.
 * The age at the measurement's date selects a reference row, from which both z and percentile are
 * taken. Any missing piece, be it birthday, value or row, ends in an empty text instead of an
 * error.
 */
import type { Day, WallTime } from '#app/base/time.ts'
import type { AppsCalendarBabyCard } from '#app/data/calendar/baby-card.ts'
import { growthAge, growthReferenceAt, type GrowthMeasure, type Percentile } from './reference.ts'

interface Measurement {
  measure: GrowthMeasure
  /** Centimetres or kilograms. */
  value?: number
  date: WallTime | Day
}

/** How a child's measurement compares with others of the age: "正常 z: 0.07  …"; empty where that can't be said. */
export function rateGrowth({ babyBirthday, babySex }: AppsCalendarBabyCard, { measure, value, date }: Measurement) {
  if (!babyBirthday || !value) return ''
  const age = growthAge(babyBirthday, date)
  const reference = isCompared(measure, age) && growthReferenceAt(measure, babySex, age)
  if (!reference) return ''
  const z = reference.deviationsOf(value)
  // A tiny negative such as -0.004 would print as -0.00, so the sign is taken off.
  return `${levelOf(z)} z: ${z.toFixed(2).replace('-0.00', '0.00')}  ${percentileText(measure, babySex, reference.percentileAbove(value))}`
}

/** Height is no longer compared in the month of the fifth birthday. */
const isCompared = (measure: GrowthMeasure, { age }: { age: number }) => measure === 'weight' || age < 60

/**
 * Exactly 2 is still 正常 and exactly 3 still 偏低 or 偏高. The unrounded z decides, so 3.004 prints as
 * 3.00 yet is 异常.
 */
function levelOf(z: number) {
  if (Math.abs(z) <= 2) return '正常'
  if (Math.abs(z) > 3) return '异常'
  return z < 0 ? '偏低' : '偏高'
}

const low = '女童中,您的宝宝的身高低于约1%-3%的宝宝。您的宝宝身高处于同龄中的偏低水平。'
const normal = '女童中,您的宝宝的身高处于正常范围。'

/**
 * Each text ends the sentence begun in percentileText. They are worded for height, and 女童 is
 * swapped for the child's own group there.
 */
const percentileTexts: Record<Percentile, string> = {
  P01: '宝宝中,您的宝宝的身高低于约99.9%的宝宝。您的宝宝身高处于同龄宝宝中的异常偏低水平。',
  P1: low,
  P3: low,
  P5: '女童中,您的宝宝的身高低于约95%的宝宝。您的宝宝身高处于同龄中的偏低水平。',
  P10: '女童中,您的宝宝的身高低于约90%的宝宝。您的宝宝身高处于同龄中的偏低水平。',
  P15: normal,
  P25: normal,
  P50: normal,
  P75: normal,
  P85: normal,
  P90: '中,您的宝宝的身高高于约90%的宝宝。您的宝宝身高处于同龄中的偏高水平。',
  P95: '中,您的宝宝的身高高于约95%的宝宝。您的宝宝身高处于同龄中的偏高水平。',
  P97: '中,您的宝宝的身高高于约97%的宝宝。您的宝宝身高处于同龄中的偏高水平。',
  P99: '中,您的宝宝的身高高于约99%的宝宝。您的宝宝身高处于同龄中的异常偏高水平。',
  P999: '中,您的宝宝的身高高于约99.9%的宝宝。您的宝宝身高处于同龄中的严重异常偏高水平。',
}

const peers = { 男: '男童', 女: '女童' }

function percentileText(measure: GrowthMeasure, sex?: keyof typeof peers, percentile?: Percentile) {
  // A value on or above the P999 line has no percentile above it.
  if (!percentile) return ''
  const compared = percentileTexts[percentile].replace('女童', (sex && peers[sex]) ?? '宝宝')
  const text = `您的宝宝身高位于${percentile}这个百分位组,这意味着在同年龄的${compared}`
  // 身高 occurs several times in the sentence, so all of them must be replaced for a weight.
  return measure === 'weight' ? text.replaceAll('身高', '体重') : text
}
