/** Writes years.json, with the days off that lunar-typescript knows. */
import { writeFileSync } from 'node:fs'
import { HolidayUtil, Lunar } from 'lunar-typescript'

const [FIRST, LAST] = [2020, 2035]

interface DaysOff {
  name: string
  start: string
  days: number
}

/**
 * Negative days count back: next('2026-02-17', -1) gives '2026-02-16'. The result is ISO text, so
 * it can be compared directly with what getDay gives.
 */
const next = (day: string, days = 1) => Temporal.PlainDate.from(day).add({ days }).toString()

function published(year: number): DaysOff[] {
  const all: DaysOff[] = []
  for (const holiday of HolidayUtil.getHolidays(year).filter((it) => !it.isWork())) {
    const name = holiday.getName().replace('元旦节', '元旦')
    const last = all.at(-1)
    // A run grows only while the name stays the same and the day follows directly: one from
    // 2026-10-01 with 3 days waits for 2026-10-04. After a gap the same name opens a new entry.
    if (last?.name === name && next(last.start, last.days) === holiday.getDay()) last.days++
    else all.push({ name, start: holiday.getDay(), days: 1 })
  }
  return all
}

const lunarDay = (year: number, month: number, day: number) =>
  Lunar.fromYmd(year, month, day).getSolar().toYmd()

/** The days that the law names, for years whose exchanged working days aren't published yet. */
const byLaw = (year: number): DaysOff[] => [
  { name: '元旦', start: `${year}-01-01`, days: 1 },
  { name: '春节', start: next(lunarDay(year, 1, 1), -1), days: 4 },
  { name: '清明节', start: solarTerms(year)[6]!, days: 1 },
  { name: '劳动节', start: `${year}-05-01`, days: 2 },
  { name: '端午节', start: lunarDay(year, 5, 5), days: 1 },
  { name: '中秋节', start: lunarDay(year, 8, 15), days: 1 },
  { name: '国庆节', start: `${year}-10-01`, days: 3 },
]

/** From 小寒 to 冬至. */
function solarTerms(year: number) {
  // The table reaches into the neighbouring solar years, hence the filter below. byLaw counts on
  // the order: with 小寒 at 0, 清明 stands at 6.
  const table = Lunar.fromYmd(year, 6, 1).getJieQiTable()
  return Object.values(table)
    .map((solar) => solar.toYmd())
    .filter((day) => day.startsWith(String(year)))
}

const years = Array.from({ length: LAST - FIRST + 1 }, (_, index) => FIRST + index)
const table = years.map((year) => {
  const known = published(year)
  // Only its position links a date with its text in holidays.ts, so a date listed twice would
  // shift all behind it.
  return [year, { holidays: known.length ? known : byLaw(year), solarTerms: [...new Set(solarTerms(year))] }]
})
writeFileSync(
  new URL('years.json', import.meta.url),
  `${JSON.stringify(Object.fromEntries(table), null, 1)}\n`,
)
