import type { WallTime } from '#app/base/time.ts'
import { dbWhereMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { readAmount } from '#app/data/menstruation/values/amounts.ts'
import { SharedValueType } from '#app/data/menstruation/values/shared-value-model.ts'

/** One dated value of a series. */
export interface TimeSeriesData {
  date: WallTime
  value: number
  unit: string
}

/** The numbers that the calendar's records tell under a name, oldest first, in the unit that was used last. */
export async function loadSeries(calendar: { uuid: number }, name: string): Promise<TimeSeriesData[]> {
  const records = dbWhereMenstruation(calendar)
    .where({ isDelete: false }, ({ keywords }) => keywords.has(name), ({ date }) => date.isNot(undefined))
    .sort('date')
  const series = (await records.pick('date', 'amounts')).flatMap(({ date, amounts }) => {
    const found = amounts.map(readAmount).find((amount) => amount.name === name)
    if (found?.type !== SharedValueType.num || found.amount === undefined) return []
    return { date: date!, value: found.amount, unit: found.unit }
  })
  return series.filter(({ unit }) => unit === series.at(-1)!.unit)
}
