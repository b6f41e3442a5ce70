import { calendarSource } from '#app/kit/calendar-source.ts'
import { setRoutes, toNamed, type NamedPages, type RouteName } from '#app/kit/navigation/routes.ts'
import { showJourney } from '#app/platform/phone-state.ts'
import { getUserRoles } from '#app/services/calendars/user-calendars.ts'
import { routeTable } from './route-table.ts'

const ownPages = import.meta.glob<NamedPages>('./*/routes.ts', { eager: true, import: 'pages' })

/** Each feature says in its `routes.ts` which of the named pages it has. */
const featurePages = import.meta.glob<NamedPages>('../features/*/routes.ts', { eager: true, import: 'pages' })

export const loginHome = '/video-introduction'

const initialRoute = () => (calendarSource().getMainCurrent() ? '/home' : loginHome)

export function openRoutes() {
  const pages = Object.assign({}, ...Object.values(ownPages), ...Object.values(featurePages)) as NamedPages
  const routes = Object.entries(pages).map(([name, page]) => [name, { ...routeTable[name as RouteName], page }])
  showJourney('pages', { toNamed, getUserRoles })
  setRoutes({ ...routeTable, ...Object.fromEntries(routes) }, initialRoute)
}
