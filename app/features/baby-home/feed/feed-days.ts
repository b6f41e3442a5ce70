import { toChineseHHMM } from '#app/base/durations.ts'
import { compareTimes, millisecondsBetween, now, type Day } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { pageOf } from '#app/services/records/day-pages.ts'

export interface FeedDay {
  key: Day
  /** The latest first. */
  rows: readonly DbMenstruation[]
}

/** Days come in the order of their first records. */
export const groupByDay = (records: readonly DbMenstruation[]): FeedDay[] =>
  [...Map.groupBy(records, (record) => pageOf(record.getDate()))].map(([key, rows]) => ({
    key,
    rows: rows.toSorted((one, other) => compareTimes(other.getDate(), one.getDate())),
  }))

/** How long ago the day's last picture or film was taken; nothing is said of others. */
export function timeSince(record: DbMenstruation, { rows }: FeedDay) {
  const isLast = rows.find(({ formName }) => formName === record.formName) === record
  const passed = millisecondsBetween(record.getDate(), now())
  return isLast && record.formName !== 'voice_record' && passed >= 0 ? `${toChineseHHMM(passed)}前` : undefined
}
