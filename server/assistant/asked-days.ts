/*
 * Finds the days that a question speaks of and gives the first and last as one range. Dates named
 * by year or month win over phrases such as 上个月, while a count of days ago is added to either.
 * Days in between are included even if the question names only the two ends.
 */
import { daysAgoIn } from './reading/days.ts'
import type { Day } from './reading/findings.ts'
import { readNumber } from './reading/numbers.ts'

type Date = Temporal.PlainDate
type Days = [from: Date, to: Date]

/**
 * Weeks run from Monday (1) to Sunday (7): Wednesday 2024-03-06 gives 2024-03-04 to 2024-03-10.
 */
const weekOf = (date: Date): Days => [date.subtract({ days: date.dayOfWeek - 1 }), date.add({ days: 7 - date.dayOfWeek })]
const monthOf = (date: Date): Days => [date.with({ day: 1 }), date.with({ day: date.daysInMonth })]
const yearOf = (date: Date): Days => [date.with({ month: 1, day: 1 }), date.with({ month: 12, day: 31 })]

const spans: [words: RegExp, days: (today: Date) => Days][] = [
  [/[这本]个?(?:周|星期|礼拜)/, weekOf],
  [/上个?(?:周|星期|礼拜)/, (today) => weekOf(today.subtract({ weeks: 1 }))],
  [/[这本]个?月/, monthOf],
  [/上个?月/, (today) => monthOf(today.subtract({ months: 1 }))],
  [/今年/, yearOf],
  [/去年/, (today) => yearOf(today.subtract({ years: 1 }))],
]

const number = '([\\d一二三四五六七八九十]{1,3})'
/**
 * The rest of the pattern is optional, so the lookahead demands a year or month first, else it
 * would match empty text everywhere. Its own group comes first, which is why two entries are
 * skipped when a match is taken apart.
 */
const dates = new RegExp(`(?=\\d{4}年|${number}月)(?:(\\d{4})年)?(?:${number}月(?:${number}[日号])?)?`, 'g')

/** From the first to the last of the days that a question is about; undefined if it doesn't say. */
export function askedDays(question: string, today: Day): [from: Day, to: Day] | undefined {
  const now = Temporal.PlainDate.from(today)
  const named = [...question.matchAll(dates)].map(([, , year, month = '', day = '']): Days => {
    const date = now.with({ year: Number(year ?? now.year), month: readNumber(month) || 1, day: readNumber(day) || 1 })
    // Without a year, what would lie ahead is last year's: on 2024-03-05, 5月 becomes May 2023.
    const isLastYears = !year && (question.includes('去年') || Temporal.PlainDate.compare(date, now) > 0)
    const past = isLastYears ? date.subtract({ years: 1 }) : date
    return day ? [past, past] : month ? monthOf(past) : yearOf(past)
  })
  const ago = daysAgoIn(question)
  const day = now.subtract({ days: ago ?? 0 })
  const told = named.length ? named : spans.flatMap(([words, days]) => (words.test(question) ? [days(now)] : []))
  const all = [...told, ...(ago === undefined ? [] : [[day, day]])].flat().sort(Temporal.PlainDate.compare)
  return all.length ? [String(all[0]), String(all.at(-1))] : undefined
}
