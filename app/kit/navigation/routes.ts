import type { Component } from 'vue'
import { getUserId } from '#app/base/login.ts'
import { snackbar } from '../feedback/snackbar.ts'
import { entries, entriesIn, isLastPage, observeNavigation, type Entry, type EntryOptions, type Given, type Motion } from './entry.ts'
import type { Page } from './page.ts'
import { open, topEntry } from './stack.ts'

export interface Route<Argv = never, Answer = unknown> {
  /** None while the page doesn't exist yet. */
  page?: () => Promise<Page<Argv, Answer>>
  /** The route inside whose page this one is shown. */
  outlet?: string
  /** What is shown inside at first. */
  initial?: string
  props?: Record<string, unknown>
  motion?: Motion
  backSwipe?: boolean
  /** May lie on itself. */
  allowDuplicates?: boolean
}

/** The app's route table lists itself here: the compiler knows every name, and what its page takes and answers. */
export interface RouteTypes {}

export type RouteName = keyof RouteTypes & string
type ArgvOfRoute<N extends RouteName> = RouteTypes[N] extends Route<infer Argv> ? Argv : unknown
type AnswerOfRoute<N extends RouteName> = RouteTypes[N] extends Route<never, infer Answer> ? Answer : unknown

/** Pages for some of the names. */
export type NamedPages = { [N in RouteName]?: () => Promise<Page<ArgvOfRoute<N>, AnswerOfRoute<N>>> }

let table: Record<string, Route> = {}
let startRoute = () => ''

/** Sets the named pages, and which of them is the first one at this moment. */
export function setRoutes(routes: Record<string, Route>, start: () => string) {
  table = routes
  startRoute = start
}

const pages = new Map<string, Page>()

/** Stands for the route's page until that has been loaded. */
function pageOf(name: string, route: Route): Page {
  const known = pages.get(name)
  if (known) return known
  const page = { name, controllers: [] as Page['controllers'], view: undefined as Component | undefined }
  const load = async () => {
    const loaded = await route.page!()
    const view = await loaded.load()
    Object.assign(page, { controllers: loaded.controllers, view })
    return view
  }
  const waiting = Object.assign(page, { load })
  pages.set(name, waiting)
  return waiting
}

/** Whether the page exists yet. */
export const isRouteOpen = (name: string): name is RouteName => table[name]?.page !== undefined

export const tellNotOpenYet = () => snackbar('提示', '这个页面还没有开放，敬请期待')

function findRoute(name: string) {
  const route = table[name]
  if (!route?.page) tellNotOpenYet()
  return route?.page && route
}

function openRoute(name: string, route: Route, { props, ...options }: EntryOptions = {}) {
  const { outlet, motion, backSwipe } = route
  return open(pageOf(name, route), { ...options, props: { ...route.props, ...props } }, { name, outlet, motion, backSwipe })
}

/**
 * Opens a page by its route name and answers with what it was closed with. What is also a tab lies over the others
 * here, like any page: only the tabs' bar, the start and the log-in turn to tabs.
 */
export async function toNamed<N extends RouteName>(name: N, ...[options]: Given<ArgvOfRoute<N>>) {
  const route = findRoute(name)
  if (!route || (topEntry()?.name === name && !route.allowDuplicates)) return undefined
  const opened = route.initial ? replaceAll(name, options) : openRoute(name, route.outlet ? { ...route, ...overOthers } : route, options)
  return opened?.result as Promise<AnswerOfRoute<N> | undefined>
}

const overOthers: Partial<Route> = { outlet: undefined, motion: 'slide' }

/** Pages of whoever was logged in before show his calendar. */
const isOfUser = ({ member }: Entry) => !member || member.userId === getUserId()

/** Closes everything that is open, down to the page that shows the new one inside itself. */
export function replaceAll(name: string, options?: EntryOptions): Entry | undefined {
  const route = findRoute(name)
  if (!route) return undefined
  if (table[route.initial!]?.page) return replaceAll(route.initial!, options)
  const host = entries.find((entry) => entry.name === route.outlet && isOfUser(entry))
  for (const entry of entries.filter((entry) => entry !== host).reverse()) entry.close()
  if (route.outlet && !host) openRoute(route.outlet, table[route.outlet]!)
  return openRoute(name, route, options)
}

export const goToStart = () => replaceAll(startRoute())

const isStart = (name: string) => name === startRoute() || name === table[startRoute()]?.initial

export const isAtStart = () => isLastPage() && isStart(topEntry()!.name)

/** Loads the code of a page that will probably be opened soon. */
export const preload = (name: RouteName) => {
  const route = table[name]
  if (route?.page) pageOf(name, route).load().catch(() => {})
}

/** The app never stands without a page. */
observeNavigation({ didPop: () => queueMicrotask(() => entriesIn().length || goToStart()) })
