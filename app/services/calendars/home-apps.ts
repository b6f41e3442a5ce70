import { DbAppsCalendarAttribute, DbAppsCalendarStyle, type DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'

/** Breast, bottle and solid food, nappies, sleep and the like, as a new baby's home shows them. */
const childrenApps = [71, 68, 67, 72, 70, 63]

export const getDefaultCalendarApps = ({ style }: DbAppsCalendar) =>
  style === DbAppsCalendarStyle.childrenCalendar ? childrenApps : []

/** The record types that are pinned on the calendar's home, in their order. */
export function getCalendarTopsApps(calendar: DbAppsCalendar): number[] {
  const stored = calendar.getAttrList(DbAppsCalendarAttribute.homeDisplay)
  const chosen = stored.filter(Number.isInteger) as number[]
  const isNoneChosen = calendar.containsKey(DbAppsCalendarAttribute.homeDisplay) && !stored.length
  return chosen.length || isNoneChosen ? chosen : getDefaultCalendarApps(calendar)
}

/** The caller saves the calendar. */
export const setCalendarTopsApps = (calendar: DbAppsCalendar, ids: number[]) =>
  calendar.setAttr(DbAppsCalendarAttribute.homeDisplay, ids)
