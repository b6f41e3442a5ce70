/*
 * Gathers what a reminder plan depends on, lets planReminders work the plan out and keeps the
 * result with storePlan. The plan stays in the database, where schedulePlan picks it up. Only the
 * years whose holidays were missing go back to the caller, which fetches them and may then plan
 * again.
 */
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { toList } from '#app/base/json.ts'
import { toTimeOfDay } from '#app/base/time-of-day.ts'
import { now, partsOf, type Day, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import { calendars } from '#app/data/calendar/db-apps-calendar.ts'
import { members } from '#app/data/calendar/db-calendar-user-index.ts'
import { dbCalendarEvents, DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { dbSchedules } from '#app/data/events/schedule/db-schedule.ts'
import { storePlan } from '#app/data/events/schedule/store-plan.ts'
import { cacheGet } from '#app/store/db-cache.ts'
import { getUserRoles } from '../calendars/user-calendars.ts'
import { daysOff, storedCalendarInfo } from '../holidays/calendar-info.ts'
import { planReminders, yearsAhead } from './plan.ts'

export interface Planned {
  /** Years whose holidays the plan needs and this phone doesn't know yet. */
  missingYears: number[]
}

/** Works out in a thread of its own what the phone shall ring for, and stores that. */
export class RebuildAllNotification extends BaseThreadStaticMethod {
  static override readonly typeName = 'RebuildAllNotification'
  override isInitDatabase = true

  override async run(): Promise<Planned> {
    // One moment serves both the unseen rows and the plan, so that they agree on what has already
    // rung.
    const time = now()
    const [unseen, events, holidays, defaultTimes] = await Promise.all([
      readUnseen(time),
      readEvents(),
      readHolidays(),
      readDefaultTimes(),
    ])
    // Fills up while planReminders asks about days, so it is complete only after that call. A day
    // in an unknown year counts as no holiday for now.
    const missing = new Set<number>()
    const isHoliday = (day: Day) => {
      const year = Number(day.slice(0, 4))
      if (!holidays.has(year)) missing.add(year)
      return holidays.get(year)?.has(day) ?? false
    }
    await storePlan(planReminders(events, { now: time, unseen }, { defaultTimes, isHoliday }))
    return { missingYears: [...missing] }
  }
}
registerType(RebuildAllNotification)

/**
 * Rows come latest first and a Map keeps the last value of a key, so the earliest one wins: 13:00
 * and 12:45 leave 12:45.
 */
async function readUnseen(time: WallTime) {
  const rung = await dbSchedules.where(({ reminder }) => reminder.below(time)).sort('-reminder').pick('typeId', 'reminder')
  return new Map(rung.map(({ typeId, reminder }) => [typeId, reminder]))
}

/** Of the user's own calendars, and only what a plan needs. */
async function readEvents() {
  await Promise.all([calendars.open(), members.open()])
  const own = getUserRoles().map(({ calendar }) => calendar.uuid)
  // The events carry only the picked fields, so a further field that planning reads has to be
  // added here.
  const events = await dbCalendarEvents
    .where({ isDelete: false }, ({ calendarUuid }) => calendarUuid.isIn(own))
    .pick('localId', 'title', 'eventTime', 'createdAt', 'eventType', 'status', 'attribute')
  return events.map((event) => DbCalendarEvent.of(event))
}

async function readHolidays() {
  const thisYear = partsOf(now()).year
  // In 2026 these are the twelve years from 2025 to 2036.
  const years = Array.from({ length: yearsAhead + 2 }, (_, index) => thisYear - 1 + index)
  const known = await Promise.all(years.map(async (year) => ({ year, info: await storedCalendarInfo(year) })))
  // Years at version 0 are left out, which makes isHoliday report them as missing.
  return new Map(known.filter(({ info }) => info.version > 0).map(({ year, info }) => [year, daysOff(info)]))
}

const readDefaultTimes = async () =>
  (await cacheGet('planDaily', (times) => toList(times, (time) => toTimeOfDay(time) ?? []).flat())) ?? []
