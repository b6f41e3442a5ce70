import { toText } from '#app/base/json.ts'
import { apps, DbAppsAttribute, getApps, type DbApps } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendarAttribute } from '#app/data/calendar/db-apps-calendar.ts'
import type { Calendar } from '#app/kit/calendar-source.ts'
import { isRouteOpen, type RouteName } from '#app/kit/navigation/routes.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { joinValues } from '#app/store/merge.ts'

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

const idsOf = (tools: readonly DbApps[]) => tools.map(({ id }) => id)

/** What others have chosen since `before` stays chosen, and so do types that this phone doesn't know or can't open yet. */
export function saveTools(calendar: Calendar, tools: readonly DbApps[], before = toolsOf(calendar)) {
  const choice = { known: [idsOf(before)], ours: idsOf(tools) }
  const write = () => calendar.setAttr(DbAppsCalendarAttribute.tools, joinValues({ ...choice, theirs: chosenIds(calendar) }))
  return saveChange(calendar, write)
}

export function toggleTool(calendar: Calendar, app: DbApps) {
  const tools = toolsOf(calendar)
  return saveTools(calendar, tools.includes(app) ? tools.filter((tool) => tool !== app) : [...tools, app])
}
