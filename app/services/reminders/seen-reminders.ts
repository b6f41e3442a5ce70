import { clock } from '#app/base/clock.ts'
import { dbCalendarEvents } from '#app/data/events/db-calendar-event.ts'
import { dbSchedules } from '#app/data/events/schedule/db-schedule.ts'
import { notifications } from '#app/platform/notifications.ts'
import { openCountdown } from './open-countdown.ts'

/** A tap also brings the app to the front, where all that is shown counts as seen: both open one page. */
const together = 100

let waiting: number[] = []

/** The user has seen these notifications: they end, and their countdowns open. */
export function see(ids: readonly number[]) {
  if (!ids.length) return
  if (!waiting.length) clock.after(together, () => void openSeen())
  waiting.push(...ids)
}

async function openSeen() {
  const ids = [...new Set(waiting)]
  waiting = []
  const rows = (await dbSchedules.getMany(ids)).filter((row) => row !== undefined)
  await notifications.cancel(...ids)
  await dbSchedules.remove(rows.map(({ localId }) => localId))
  const events = await dbCalendarEvents.getMany([...new Set(rows.map(({ typeId }) => typeId))])
  const countdowns = events.filter((event) => event !== undefined && !event.isDelete && event.isEventTypeCountDown())
  if (countdowns.length) openCountdown(countdowns as NonNullable<(typeof countdowns)[number]>[])
}
