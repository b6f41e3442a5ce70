import { toFormat } from '#app/base/date-texts.ts'
import { shownToday } from '#app/base/shown-today.ts'
import { add, compareTimes, dayOf, mondayOf, monthStart, type Day, type WallTime } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'

export interface EventDateGroup<Entry = DbMenstruation> {
  /** "今天", "昨天", "本周", "本月" or "2024年03月". */
  name: string
  /** One of its days. */
  date: Day
  records: Entry[]
}

/** Only today, yesterday and this week are called so. */
export const headingOf = ({ name, date }: EventDateGroup<unknown>) => (name === '本月' ? toFormat(date, 'yyyy年MM月') : name)

/** Files records by their days, the latest group first; within a group they keep their order. */
export function groupByDate<Entry extends { date?: WallTime }>(records: readonly Entry[]): EventDateGroup<Entry>[] {
  const now = shownToday()
  const nameOf = namesFrom(now)
  const dayOfRecord = ({ date = now }: Entry) => dayOf(date)
  return [...Map.groupBy(records, (record) => nameOf(dayOfRecord(record)))]
    .map(([name, records]) => ({ name, date: dayOfRecord(records[0]!), records }))
    .sort((one, other) => compareTimes(other.date, one.date))
}

/** Days that are still to come are filed under their months, like those long past. */
function namesFrom(today: Day) {
  const starts: [name: string, firstDay: Day][] = [
    ['今天', today],
    ['昨天', add(today, { days: -1 })],
    ['本周', mondayOf(today)],
    ['本月', monthStart(today)],
  ]
  return (day: Day) => {
    const near = day <= today ? starts.find(([, firstDay]) => day >= firstDay) : undefined
    return near?.[0] ?? `${day.slice(0, 4)}年${day.slice(5, 7)}月`
  }
}
