import { dayEnd, dayOf, dayStart, timeZero, type Day } from '#app/base/time.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { tasksIn } from '#app/services/tasks/task-lists.ts'
import { and, or } from '#app/store/condition.ts'

/** The days on which the month shows a task: those of its dates, else the one on which it was written. */
export function daysOf({ eventTime, deadTime, createdAt }: Pick<DbCalendarEvent, 'eventTime' | 'deadTime' | 'createdAt'>): Day[] {
  const dates = [eventTime, deadTime].filter((time) => time && time !== timeZero)
  return [...new Set((dates.length ? dates : [createdAt]).flatMap((time) => (time ? dayOf(time) : [])))]
}

/** The calendar's tasks that have one of their days between these two. */
export const tasksBetween = (calendarUuid: number, first: Day, last: Day) =>
  tasksIn([calendarUuid]).where(({ eventTime, deadTime, createdAt }) => {
    const [from, to] = [dayStart(first), dayEnd(last)]
    const isUndated = and(eventTime.atMost(timeZero), deadTime.atMost(timeZero))
    return or(eventTime.between(from, to), deadTime.between(from, to), and(isUndated, createdAt.between(from, to)))
  })
