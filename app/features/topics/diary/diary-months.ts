import { compareTimes, dayOf, isSameDay, monthStart, type Day, type WallTime } from '#app/base/time.ts'

/** An entry by its id; none is the page of a day on which nothing is written yet. */
export interface DiaryCard {
  localId?: number
  day: Day
}

export interface DiaryMonth {
  /** Its first day. */
  month: Day
  cards: readonly DiaryCard[]
}

export interface Entry {
  localId: number
  date?: WallTime
}

/** The newest month first, as its entries are. Whoever has a diary finds today's page in it. */
export function monthsOf(entries: readonly Entry[], today: Day): DiaryMonth[] {
  const written = entries.flatMap(({ localId, date }) => (date ? [{ localId, day: dayOf(date) }] : []))
  const isTodayOpen = written.length > 0 && !written.some(({ day }) => isSameDay(day, today))
  const cards: DiaryCard[] = isTodayOpen ? [{ day: today }, ...written].sort((a, b) => compareTimes(b.day, a.day)) : written
  const months = Map.groupBy(cards, ({ day }) => monthStart(day))
  return [...months].map(([month, cards]) => ({ month, cards })).sort((a, b) => (a.month < b.month ? 1 : -1))
}
