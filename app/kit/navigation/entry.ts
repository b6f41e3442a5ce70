import { nextTick, shallowReactive, type Component } from 'vue'
import { clock } from '#app/base/clock.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import type { Member } from '../calendar-source.ts'
import type { BaseArgument, BaseController, RouteEntry } from '../controller.ts'
import { painted } from '../frames.ts'
import { noteFocus } from './focus.ts'
import type { Page } from './page.ts'
import { ControllerScope } from './scope.ts'

export interface EntryOptions {
  /** The controller that opens the page; its calendar, member and day go along. */
  prevController?: BaseController
  /** Instead of those of `prevController`. */
  arguments?: Omit<BaseArgument, 'argv'>
  /** The page's own argument, beside the others. */
  argv?: unknown
  props?: Record<string, unknown>
}

type WithArgv<Options, Argv> = Omit<Options, 'argv'> &
  (unknown extends Argv ? { argv?: undefined } : undefined extends Argv ? { argv?: Argv } : { argv: Argv })

/** The last parameter of whatever opens a page: who opens one that takes an argument must give it. */
export type Given<Argv, Options = EntryOptions> =
  object extends WithArgv<Options, Argv> ? [options?: WithArgv<Options, Argv>] : [options: WithArgv<Options, Argv>]

export type Motion = 'slide' | 'rise' | 'reveal' | 'grow' | 'bloom' | 'none'

export interface Place {
  name: string
  /** Draws what surrounds the content and moves it in and out. */
  frame: Component
  frameProps?: object
  /** The page that shows this one inside itself; otherwise it covers the whole app. */
  outlet?: string
  motion?: Motion
  backSwipe?: boolean
  /** The page from which controllers are found that this one hasn't. */
  parent?: Entry
}

interface NavigatorObserver {
  didPush?(entry: Entry, previous: Entry | undefined): void
  didPop?(entry: Entry, previous: Entry | undefined): void
}

/** Answers false to keep the page open. */
export type Guard = () => boolean | Promise<boolean>

/** Everything that is open, from the bottom up. */
export const entries = shallowReactive<Entry[]>([])

const observers = new Set<NavigatorObserver>()

export function observeNavigation(observer: NavigatorObserver): Cancel {
  observers.add(observer)
  return () => observers.delete(observer)
}

export const entriesIn = (outlet?: string) => entries.filter(({ place }) => place.outlet === outlet)

export const isLastPage = () => entriesIn().length < 2

/** Something lies on it: it stays as it is, but can't be touched. */
export const isCovered = (entry: Entry) => entriesIn(entry.place.outlet).at(-1) !== entry

/** Nothing lies on it, nor on the page that it is shown in. */
export function isInFront(entry: Entry): boolean {
  if (isCovered(entry)) return false
  const holder = entries.find(({ name }) => name === entry.place.outlet)
  return !holder || isInFront(holder)
}

/** In milliseconds: what opens may wait so long for what it shows, so that all of it is drawn at once. */
export const patience = 100

let lastId = 0

/** One opened page, sheet or dialog: its handle, from opening to result. */
export class Entry implements RouteEntry {
  readonly id = ++lastId
  readonly place: Place
  readonly props: Record<string, unknown>
  readonly scope: ControllerScope
  /** Drawn as soon as it is there. */
  view?: Component
  /** Its frame comes with the view, or without it when that takes long. */
  hasFrame = false
  controller?: BaseController
  /** What had the focus when it was opened. */
  readonly focusBefore = noteFocus()

  private readonly guards = new Set<Guard>()
  private readonly settled = Promise.withResolvers<unknown>()
  private readonly painted = Promise.withResolvers<void>()

  constructor(page: Page, place: Place, options: EntryOptions) {
    const entry = shallowReactive(this)
    const { prevController, props = {} } = options
    const given = argumentOf(options, place.parent?.member)
    const start = { routeEntry: entry, prevController, arguments: given, ready: this.painted.promise }
    this.place = place
    this.props = props
    this.scope = new ControllerScope(page, start, place.parent?.scope)
    return entry
  }

  get name() {
    return this.place.name
  }

  /** The user's place in the calendar in which the page works. */
  get member(): Member | undefined {
    return this.controller ? this.controller.current : this.place.parent?.member
  }

  get isOpen() {
    return entries.includes(this)
  }

  /** Resolves with what the page was closed with. */
  get result() {
    return this.settled.promise
  }

  /** Resolves when the view is on the screen. */
  get shown() {
    return this.painted.promise
  }

  open() {
    const previous = entries.at(-1)
    entries.push(this)
    clock.after(patience, () => (this.hasFrame = true))
    for (const observer of observers) observer.didPush?.(this, previous)
  }

  close(result?: unknown) {
    const index = entries.indexOf(this)
    if (index < 0) return
    entries.splice(index, 1)
    for (const inside of entriesIn(this.name)) inside.close()
    for (const observer of observers) observer.didPop?.(this, entries[index - 1])
    this.settled.resolve(result)
    nextTick(() => this.scope.close())
  }

  async mayClose() {
    for (const guard of this.guards) if (!(await guard())) return false
    return true
  }

  /** Closes unless a guard refuses, and tells whether it did. */
  async requestClose(result?: unknown) {
    const may = await this.mayClose()
    if (may) this.close(result)
    return may
  }

  guard(guard: Guard): Cancel {
    this.guards.add(guard)
    return () => this.guards.delete(guard)
  }

  async show(view: Component) {
    if (!this.isOpen) return
    this.controller = this.scope.main
    const firstSight = this.controller?.firstSight
    if (firstSight) await Promise.race([Promise.allSettled([firstSight]), clock.sleep(patience)])
    if (!this.isOpen) return
    this.view = view
    this.hasFrame = true
  }

  /** The view tells that it has been drawn. */
  drawn() {
    painted().then(this.painted.resolve)
  }
}

/**
 * A page works in the calendar of the page that opened it. What that one itself was given for its page means nothing to
 * the next one.
 */
const argumentOf = ({ prevController, arguments: given, argv }: EntryOptions, current?: Member): BaseArgument =>
  given ? { ...given, argv } : (prevController?.copyArgument({ argv }) ?? { current, argv })
