import { getAgeMonth, getAgeWeek } from '#app/base/ages.ts'
import type { Day, WallTime } from '#app/base/time.ts'
import { growthStandards, type StandardTable } from './standards.ts'

export type GrowthMeasure = keyof typeof growthStandards

const percentiles = {
  P01: -3.090232, P1: -2.326348, P3: -1.880794, P5: -1.644854, P10: -1.281552, P15: -1.036433, P25: -0.67449, P50: 0,
  P75: 0.67449, P85: 1.036433, P90: 1.281552, P95: 1.644854, P97: 1.880794, P99: 2.326348, P999: 3.090232,
}
export type Percentile = keyof typeof percentiles

/** What healthy children of one sex and age measure. */
class GrowthReference {
  readonly age: number
  readonly unit: '周' | '月'
  private readonly row: StandardTable['rows'][number]

  constructor({ age, unit }: GrowthAge, row: StandardTable['rows'][number]) {
    this.age = age
    this.unit = unit
    this.row = row
  }

  get label() {
    return labelOfAge(this)
  }

  /** The measurement so many standard deviations from the median, as it is published. */
  at(deviations: number) {
    const [L, M, S] = this.row
    return Number((M * (1 + L * S * deviations) ** (1 / L)).toFixed(1))
  }

  /** How many standard deviations a measurement lies from the median. */
  deviationsOf(value: number) {
    const [L, M, S] = this.row
    return ((value / M) ** L - 1) / (L * S)
  }

  /** The lowest percentile above a measurement. */
  percentileAbove(value: number) {
    return (Object.keys(percentiles) as Percentile[]).find((name) => this.at(percentiles[name]) > value)
  }
}

interface GrowthAge {
  age: number
  unit: '周' | '月'
}

/** Growth is compared by weeks up to the 13th, then by months begun on the calendar. */
export function growthAge(birthday: WallTime | Day, date: WallTime | Day): GrowthAge {
  const weeks = getAgeWeek(birthday, date)
  return weeks <= 13 ? { age: weeks, unit: '周' } : { age: getAgeMonth(birthday, date), unit: '月' }
}

export const labelOfAge = ({ age, unit }: GrowthAge) => `第${age}${unit}`

/** By age; who is two years old is there lying and standing. A child whose sex isn't known is compared with boys. */
export const growthReferences = (measure: GrowthMeasure, sex = '男') =>
  growthStandards[measure][sex === '女' ? '女' : '男'].flatMap(({ unit, from, rows }) =>
    rows.map((row, index) => new GrowthReference({ age: from + index, unit }, row)),
  )

/** None where the standards end. */
export function growthReferenceAt(measure: GrowthMeasure, sex: string | undefined, { age, unit }: GrowthAge) {
  return growthReferences(measure, sex).findLast((reference) => reference.unit === unit && reference.age === age)
}
