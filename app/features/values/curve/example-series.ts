import { add, now } from '#app/base/time.ts'
import type { TimeSeriesData } from './time-series.ts'

/** What a week of numbers would look like. */
export const exampleSeries = (): TimeSeriesData[] =>
  [65, 64.5, 64.8, 64.2, 64.6, 64.3, 64.1, 64].map((value, index) => ({ date: add(now(), { days: index - 7 }), value, unit: '' }))
