import { getUserId } from '#app/base/login.ts'
import { toInteger, toText } from '#app/base/json.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { CalendarEventAttr } from '#app/data/events/countdown-event.ts'
import { DbCalendarEvent, dbCalendarEvents, EventType } from '#app/data/events/db-calendar-event.ts'
import { titleOf, type ChildYear } from './child-years.ts'

/** All birthday photos of the child; the one that counts is the last. */
export const birthdayPhotosOf = ({ uuid }: DbAppsCalendar) =>
  dbCalendarEvents
    .where({ calendarUuid: uuid, isDelete: false }, ({ eventType }) => eventType.has(EventType.birthdayRecord))
    .sort('createdAt', 'uuid')

/** Whoever corrects the child's birthday keeps the photos at their ages; an earlier version of the app stored only the day. */
export function isOf(event: DbCalendarEvent, relation: string, { age, birthday }: ChildYear) {
  const storedAge = event.getAttr(CalendarEventAttr.birthdayAge, toInteger)
  const isYear = storedAge === undefined ? yearOf(event) === birthday.slice(0, 4) : storedAge === age
  return isYear && event.getCategory() === relation
}

const yearOf = (event: DbCalendarEvent) => event.getAttr(CalendarEventAttr.birthdayTime, toText)?.slice(0, 4)

export function newBirthdayPhoto({ uuid, remoteId = 0 }: DbAppsCalendar, relation: string, year: ChildYear) {
  const event = DbCalendarEvent.of({
    calendarUuid: uuid,
    calendarId: remoteId,
    userId: getUserId(),
    formName: 'birthdayRecord',
    eventType: [EventType.birthdayRecord],
    tags: [relation],
    title: titleOf(year, relation),
  })
  event.setCategory(relation)
  event.setAttr(CalendarEventAttr.birthdayTime, year.birthday)
  event.setAttr(CalendarEventAttr.birthdayAge, year.age)
  return event
}
