import { toText } from '#app/base/json.ts'
import { apps, DbAppsAttribute, getApps, type DbApps } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendarAttribute } from '#app/data/calendar/db-apps-calendar.ts'
import type { Calendar } from '#app/kit/calendar-source.ts'
import { isRouteOpen, type RouteName } from '#app/kit/navigation/routes.ts'
import { saveChange } from '#app/kit/save-change.ts'

/** Pages that types have by themselves. */
const ownPages: Partial<Record<string, RouteName>> = {
  menstruation_settings: '/home/menstruation/menstruation-add',
  calendar_task: '/home/menstruation/calendar-task',
  calendar_notes: '/home/menstruation/notes',
  countdown_days: '/home/menstruation/countdown-days',
}

/** The page that the tool opens; none while that doesn't exist. */
export function pageOfTool(app: DbApps) {
  const name = app.getAttr(DbAppsAttribute.optionRoute, toText) || ownPages[app.formName] || ''
  return isRouteOpen(name) ? name : undefined
}

export const titleOfTool = (app: DbApps) => app.getAttr(DbAppsAttribute.optionHomeDisplayTitle, toText) ?? ''

/** Those that a calendar can show, or new users are offered. */
export const toolsWith = (attribute: 'homeApps' | 'guidList') =>
  apps.all.filter((app) => app.getAttr(attribute) === true && pageOfTool(app))

const chosenIds = (calendar: Calendar) => calendar.getAttrList(DbAppsCalendarAttribute.tools).filter(Number.isInteger) as number[]

/** The tools that were chosen for the calendar, in their order. */
export const toolsOf = (calendar: Calendar) => getApps(chosenIds(calendar)).filter(pageOfTool)

/** Types that this phone doesn't know or can't open yet stay chosen. */
export function saveTools(calendar: Calendar, tools: readonly DbApps[]) {
  const shown = toolsOf(calendar).map(({ id }) => id)
  const others = chosenIds(calendar).filter((id) => !shown.includes(id))
  return saveChange(calendar, () => calendar.setAttr(DbAppsCalendarAttribute.tools, [...tools.map(({ id }) => id), ...others]))
}

export function toggleTool(calendar: Calendar, app: DbApps) {
  const tools = toolsOf(calendar)
  return saveTools(calendar, tools.includes(app) ? tools.filter((tool) => tool !== app) : [...tools, app])
}
