import { debugLog } from '#app/base/log.ts'
import { isMainThread } from '#app/base/thread.ts'
import { add, dayOf, dayStart, partsOf, today, type Day } from '#app/base/time.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { cacheGet, cacheSet } from '#app/store/db-cache.ts'
import { CalendarResponse, ReqCalendar } from './messages.ts'

const keyOf = (year: number) => `calendarDataVersion_${year}`

/** What this phone knows of the year; version 0 is nothing. */
export const storedCalendarInfo = async (year: number) =>
  (await cacheGet(keyOf(year), CalendarResponse)) ?? new CalendarResponse()

/** The holidays and solar terms of a year. Where nothing is known, and nobody answers, the answer is empty. */
export async function getCalendarInfo({ year = partsOf(today()).year } = {}): Promise<CalendarResponse> {
  const known = await storedCalendarInfo(year)
  if (known.version > 0 || !isMainThread()) return known
  return (await ask(year)) ?? known
}

const renewedOn = 'holidaysRenewedOn'

/**
 * The days off of a year are published shortly before it, and change at times. So once a day this asks again for what
 * is known of this year and the next, and answers whether anything of it is new.
 */
export async function renewHolidays() {
  if ((await cacheGet(renewedOn)) === today()) return false
  const { year } = partsOf(today())
  const known = (await Promise.all([year, year + 1].map(storedCalendarInfo))).filter(({ version }) => version > 0)
  const answers = await Promise.all(known.map(({ year }) => ask(year)))
  if (answers.every((answer) => answer)) await cacheSet(renewedOn, today())
  return answers.some((answer, index) => (answer?.version ?? 0) > known[index]!.version)
}

/** Keeps the higher version. */
async function ask(year: number) {
  try {
    const answer = await WebSocketController.businessInstance.sendAsync(new ReqCalendar({ year }), CalendarResponse)
    if (answer && answer.version > (await storedCalendarInfo(year)).version) await cacheSet(keyOf(year), answer)
    return answer
  } catch (error) {
    debugLog(`The holidays of ${year} could not be loaded`, { error, tag: 'holidays' })
    return undefined
  }
}

/** All days off of a year's holidays. */
export function daysOff({ holiday }: CalendarResponse): Set<Day> {
  const days = new Set(holiday.flatMap(({ adjust }) => adjust.map(dayOf)))
  for (const { start, end } of holiday)
    for (let day = dayOf(start); dayStart(day) < end; day = add(day, { days: 1 })) days.add(day)
  return days
}
