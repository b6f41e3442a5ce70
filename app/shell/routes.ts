/*
 * Joins the route table with the pages that features have and hands the result to the navigation.
 * The first pages' route files are part of the start; those of other features load when one of
 * their pages is opened.
 */
import { calendarSource } from '#app/kit/calendar-source.ts'
import { setRoutes, toNamed, type NamedPages, type Route, type RouteName } from '#app/kit/navigation/routes.ts'
import { showJourney } from '#app/platform/phone-state.ts'
import { getUserRoles } from '#app/services/calendars/user-calendars.ts'
import { featureOf } from './feature-pages.ts'
import { routeTable } from './route-table.ts'

/** Those of the first page. */
const firstPages = import.meta.glob<NamedPages>(['./*/routes.ts', '../features/timeline/routes.ts'], {
  eager: true,
  import: 'pages',
})

/** Each feature says in its `routes.ts` which of the named pages it has; the first page waits for none of them. */
const features = import.meta.glob<Record<string, Route['page']>>(['../features/*/routes.ts', '!../features/timeline/routes.ts'], {
  import: 'pages',
})

/**
 * Nothing is loaded when this is called, only when the function it returns runs: first the
 * feature's `routes.ts`, then the page under this name.
 */
const pageOf = (name: string, feature: string) => async () => (await features[`../features/${feature}/routes.ts`]!())[name]!()

export const loginHome = '/video-introduction'

/**
 * Without a main calendar the app begins at the introduction.
 */
const initialRoute = () => (calendarSource().getMainCurrent() ? '/home' : loginHome)

/**
 * Later sources win: first pages replace a feature's page of the same name, and entries with a
 * page replace the bare ones.
 */
export function openRoutes() {
  const further = Object.entries(featureOf).map(([name, feature]) => [name, pageOf(name, feature)])
  const pages = Object.assign(Object.fromEntries(further), ...Object.values(firstPages)) as NamedPages
  const routes = Object.entries(pages).map(([name, page]) => [name, { ...routeTable[name as RouteName], page }])
  showJourney('pages', { toNamed, getUserRoles })
  setRoutes({ ...routeTable, ...Object.fromEntries(routes) }, initialRoute)
}
