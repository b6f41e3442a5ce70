import type { Day } from '#app/base/time.ts'
import { currentDay } from '#app/services/records/day-pages.ts'

/** Asks for a story of the day on whose page one writes. */
export const dayHint = (day: Day) =>
  day === currentDay() ? '记录一下今天的故事...' : `记录${day.slice(2)}的美好时刻`
