import { dayEnd, dayStart, timeZero, today } from '#app/base/time.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbCalendarEvents, EventType } from '#app/data/events/db-calendar-event.ts'
import { tagsOfType } from '#app/data/tag/calendar-tags.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { getUserRoles } from '#app/services/calendars/user-calendars.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { and, or } from '#app/store/condition.ts'

/** The lists that every calendar has, in their order; each shows what it says, whatever else its tag is used for. */
export const systemLists = ['重要', '计划内', '全部', '已完成'] as const
export type SystemList = (typeof systemLists)[number]

/** Takes whatever has no list of its own. */
export const otherList = '其他'

const reserved: readonly string[] = [...systemLists, otherList]

/** Also before the calendar has a list of this name. */
export const isListNameTaken = ({ uuid }: DbAppsCalendar, name: string) =>
  reserved.includes(name) || tagsOfType(uuid, DbTagType.task).some((list) => list.name === name)

/** The calendar's own list, made when it is first looked for. */
export const loadSystemTag = (calendar: DbAppsCalendar, name: SystemList) =>
  TagServices.getCalendarInstance({ calendar }).addTag(name, [DbTagType.systemType, DbTagType.task])

/** A label that records carry becomes a list besides. */
export const addList = (calendar: DbAppsCalendar, name: string, icon: string) =>
  TagServices.getCalendarInstance({ calendar }).addTag(name, [DbTagType.task], icon)

/** All tasks of these calendars. */
export const tasksIn = (calendars: readonly number[]) =>
  dbCalendarEvents
    .where(({ calendarUuid }) => calendarUuid.isIn(calendars))
    .where({ isDelete: false }, ({ eventType }) => eventType.has(EventType.task))

/** A list's tasks, the one changed last first. */
export function tasksOfList({ calendarUuid, name }: Pick<DbTags, 'calendarUuid' | 'name'>) {
  const tasks = tasksIn([calendarUuid]).sort('-sort', '-updatedAt')
  switch (name) {
    case '全部':
      return tasks
    case '重要':
      return tasks.where({ isMajor: true })
    case '已完成':
      return tasks.where({ status: 1 })
    case '计划内':
      return tasks.where(({ deadTime }) => deadTime.above(timeZero))
    default:
      return tasks.where(({ tags }) => tags.has(name))
  }
}

/** What the user has put into his day, and what is due or takes place today; the oldest first. */
export function tasksOfToday(calendars: readonly number[]) {
  const [from, to] = [dayStart(today()), dayEnd(today())]
  return tasksIn(calendars).where(({ myToDay, eventTime, deadTime }) =>
    or(myToDay.is(true), eventTime.between(from, to), deadTime.between(from, to)),
  )
}

/** Open tasks that aren't in the user's day, the one changed last first. */
export const tasksToSuggest = (calendars: readonly number[]) =>
  tasksIn(calendars)
    .where(({ myToDay, status }) => and(myToDay.isNot(true), status.isNot(1)))
    .sort('-updatedAt')
    .limit(100)

/** Those in which the user's day lies. */
export const calendarsOfUser = () => getUserRoles().map(({ calendarUuid }) => calendarUuid!)
