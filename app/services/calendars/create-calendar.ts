import { isJsonMap } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { DbAppsCalendar, DbAppsCalendarAttribute, DbAppsCalendarStyle } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { putServerCalendars } from '#app/data/calendar/server-calendars.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { setUserSelectChildrenCalendar } from './chosen-child.ts'
import { getMainCalendar, getnUserIndex } from './user-calendars.ts'

/** Their ids in the catalogue: 日常打卡 and 宝宝 come first for a child, 经期 and 孕期 not at all. */
const childTools: unknown[] = [20, 60]
const adultTools: unknown[] = [40, 80]

/** Those that the calendar's maker uses. */
function firstTools(style: DbAppsCalendarStyle) {
  const own = getMainCalendar()?.getAttrList(DbAppsCalendarAttribute.tools) ?? []
  if (style !== DbAppsCalendarStyle.childrenCalendar) return own
  return [...new Set([...childTools, ...own])].filter((id) => !adultTools.includes(id))
}

/** One to share, not stored yet. The server gives it the code that lets others in. */
export function newCalendar(style: DbAppsCalendarStyle, roleName: string) {
  const rights = { isShared: true, sharedCount: 1, isCanDelete: true, userId: getUserId() }
  const calendar = DbAppsCalendar.of({ style, roleName, ...rights })
  calendar.avatar = calendar.getStyleIcon()
  calendar.setAttr(DbAppsCalendarAttribute.tools, firstTools(style))
  return calendar
}

/**
 * Has the server make a child's calendar, with its owner's place in it, and only then stores both. Whoever tries
 * again with the same `createdAt`, because no answer came, gets the same calendar.
 */
export async function createChildrenCalendar(calendar: DbAppsCalendar, owner: DbCalendarUserIndex) {
  const reply = await UserProvider.instance.createCalendar(calendar, owner)
  const made = await reply.shouldBindWithResponse(({ calendar, apps_user: member }) =>
    isJsonMap(calendar) && isJsonMap(member) ? { calendar, member } : undefined,
  )
  await putServerCalendars([made])
  const member = getnUserIndex(DbAppsCalendar.fromJson(made.calendar))!
  await setUserSelectChildrenCalendar(member)
  return member
}
