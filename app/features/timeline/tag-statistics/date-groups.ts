import { getGroupTime } from '#app/base/date-texts.ts'
import { compareTimes, dayEnd, dayOf, today, type Day, type WallTime } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'

export interface EventDateGroup<Entry = DbMenstruation> {
  /** "今天", "昨天", "本周", "本月" or "2024年03月". */
  key: string
  /** One of its days. */
  date: Day
  records: Entry[]
}

/** Files records by their days, the latest group first; within a group they keep their order. */
export function groupByDate<Entry extends { date?: WallTime }>(records: readonly Entry[]): EventDateGroup<Entry>[] {
  const dayOfRecord = ({ date }: Entry) => (date ? dayOf(date) : today())
  const groups = Map.groupBy(records, (record) => getGroupTime(dayEnd(dayOfRecord(record))))
  return [...groups]
    .map(([key, records]) => ({ key, date: dayOfRecord(records[0]!), records }))
    .sort((one, other) => compareTimes(other.date, one.date))
}
