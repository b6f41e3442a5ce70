import { add, dayEnd, dayStart, now, today, type Day, type WallTime } from '#app/base/time.ts'
import { userSettings } from '#app/services/settings/user-settings.ts'

/** For those who go to bed late, a day lasts until this time of the next one: " 02:00:00.000000". */
function endOfDay() {
  const time = userSettings.endOfDayTime?.slice(10)
  return time && !time.startsWith(' 00:00') ? time : undefined
}

/** The times that belong to a day's page, both ends included. */
export function boundsOf(day: Day): [from: WallTime, to: WallTime] {
  const end = endOfDay()
  return end ? [`${day}${end}`, `${add(day, { days: 1 })}${end}`] : [dayStart(day), dayEnd(day)]
}

/** The day that is still going on. */
export function currentDay(): Day {
  const day = today()
  return now() < boundsOf(day)[0] ? add(day, { days: -1 }) : day
}
