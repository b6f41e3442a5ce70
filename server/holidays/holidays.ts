import years from './years.json' with { type: 'json' }
import { solarTermTexts } from './solar-terms.ts'

/** Raise it when the table changes: phones keep the higher version. */
const holidaysVersion = 1

interface Year {
  holidays: { name: string; start: string; days: number }[]
  solarTerms: string[]
}

const midnight = (day: string, daysLater = 0) =>
  `${Temporal.PlainDate.from(day).add({ days: daysLater })} 00:00:00.000000`

/** A year that isn't in the table has version 0: phones don't keep it and ask again. */
export function calendarOfYear(year: number) {
  const known = (years as Record<string, Year>)[year]
  if (!known) return { version: 0, year, holiday: [], solar_terms: [] }
  return {
    version: holidaysVersion,
    year,
    holiday: known.holidays.map(toHoliday),
    solar_terms: known.solarTerms.map(toTerm),
  }
}

/** Phones count the moments between start and end, without both; "adjust" names the first one. */
const toHoliday = ({ name, start, days }: Year['holidays'][number]) => ({
  name,
  start: midnight(start),
  end: midnight(start, days),
  days,
  adjust: [midnight(start)],
})

const toTerm = (date: string, index: number) => {
  const [name, icon, description] = solarTermTexts[index]!
  return { name, icon, date, description }
}
