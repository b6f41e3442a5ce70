import { effectScope, shallowReactive, watch } from 'vue'
import { eventBus, type EventType } from '#app/base/events.ts'
import type { Cancel, Disposable } from '#app/base/lifetime.ts'
import { debugLog } from '#app/base/log.ts'
import { today, type Day } from '#app/base/time.ts'
import { calendarSource, type Calendar, type Member } from './calendar-source.ts'
import { painted } from './frames.ts'
import { Holdings } from './holdings.ts'

/** What one page hands to the next. */
export interface BaseArgument {
  calendar?: Calendar
  current?: Member
  /** The controller that built the argument. */
  controller?: BaseController
  selectedDate?: Day
  /** Belongs to the page alone, whose controller says its type. */
  argv?: unknown
}

/** The opened page, sheet or dialog that a controller works for. */
export interface RouteEntry {
  readonly name: string
  readonly props: Record<string, unknown>
  close(result?: unknown): void
  guard(guard: () => boolean | Promise<boolean>): Cancel
}

export type ControllerType<C extends BaseController = BaseController, P extends unknown[] = []> = new (
  ...params: P
) => C

export interface StartOptions {
  arguments?: BaseArgument
  prevController?: BaseController
  routeEntry?: RouteEntry
  /** When the view is on the screen; without one, after the next frame. */
  ready?: Promise<unknown>
}

const live = new Set<BaseController>()

/** Everything started and not yet closed: tests and benchmarks look for leaks here. */
export const liveControllers = () => [...live]

/**
 * Owns the logic of a page. Plain fields are reactive. Setters and hooks may be overridden:
 * they run only after all fields are set. The types say what the page takes and what it answers.
 */
export class BaseController<Argv = unknown, Answer = unknown> implements Disposable {
  prevController?: BaseController
  routeEntry?: RouteEntry
  calendar?: Calendar
  isClosed = false
  /** What the first sight of the page shows: its view waits for it, but not for long. */
  firstSight?: Promise<unknown>
  readonly extras = new Map<string, unknown>()
  readonly onCloseCallbacks = new Map<unknown, () => void>()

  // Features give their own fields plain names; these must not meet them.
  private _argument: BaseArgument = {}
  private _current?: Member
  private _selectedDay: Day = today()
  private readonly _holdings = new Holdings()
  private readonly autoDisposeControllers = new Map<unknown, BaseController>()

  constructor() {
    return shallowReactive(this)
  }

  /** Runs once, after the argument has been applied. */
  onInit(): unknown {
    return
  }

  /** Runs once, when the view is on the screen. */
  onReady(): unknown {
    return
  }

  /** Runs once, before everything that was opened here is released. */
  onClose(): void {}

  get arguments() {
    return this._argument
  }

  set arguments(argument: BaseArgument) {
    this._applyArgument(argument)
  }

  /** What the opener gave along for this page alone. */
  get argv() {
    return this._argument.argv as Argv
  }

  /** The user's place in the calendar of this page. */
  get current(): Member | undefined {
    return this._current
  }

  set current(member: Member | undefined) {
    this._current = member
    this.calendar = member?.calendar
  }

  get currentCalendar(): Calendar {
    return this._current!.calendar
  }

  set currentCalendar(calendar: Calendar | undefined) {
    this.calendar = calendar
    this._current = calendarSource().getnUserIndex(calendar)
  }

  get selectedDay() {
    return this._selectedDay
  }

  set selectedDay(day: Day) {
    this._selectedDay = day
  }

  /** Shows the records of another calendar; a page that can't answers false. */
  turnToCalendar(_member: Member): boolean {
    return false
  }

  copyArgument(changes: Omit<BaseArgument, 'current' | 'controller'> = {}): BaseArgument {
    const { argv, selectedDate } = this._argument
    const isElsewhere = changes.calendar && changes.calendar !== this.calendar
    const current = isElsewhere ? undefined : this._current
    return { calendar: this.calendar, argv, selectedDate, ...changes, current, controller: this }
  }

  resetArgumentFor(other: BaseController) {
    this._applyArgument(other.copyArgument())
  }

  eventListen<T extends object>(type: EventType<T>, hear: (event: T) => unknown) {
    return this._holdings.hold('subscriptions', eventBus.on(type, hear))
  }

  /** Calls back on every change of what `read` answers. */
  addEver<T>(read: () => T, changed: (value: T) => unknown) {
    const detached = effectScope(true)
    detached.run(() => watch(read, changed, { flush: 'sync' }))
    return this._holdings.hold('workers', () => detached.stop())
  }

  /** Ends the thing when this controller closes. */
  own<T extends Cancel | Disposable>(thing: T): T {
    return this._holdings.hold(thing instanceof BaseController ? 'childControllers' : 'disposables', thing)
  }

  /** Ends what this controller owns, such as a query in whose place another one comes. */
  drop(thing: Cancel | Disposable | undefined) {
    if (thing) this._holdings.drop(thing)
  }

  addAutoDisposeController<C extends BaseController>(child: C, key: unknown = child.constructor, argv?: unknown): C {
    const replaced = this.autoDisposeControllers.get(key)
    if (replaced) this.own(replaced)
    this.autoDisposeControllers.set(key, child)
    return start(child, { prevController: this, arguments: this.copyArgument(argv === undefined ? {} : { argv }) })
  }

  findControllerOrNull<C extends BaseController>(type: ControllerType<C, never>, key: unknown = type) {
    return this.autoDisposeControllers.get(key) as C | undefined
  }

  findController<C extends BaseController>(type: ControllerType<C>, key?: unknown): C
  findController<C extends BaseController>(type: ControllerType<C, never>, key: unknown, create: () => C): C
  findController<C extends BaseController>(type: ControllerType<C>, key: unknown = type, create = () => new type()) {
    return this.findControllerOrNull(type, key) ?? this.addAutoDisposeController(create(), key)
  }

  disposeViewController(child: BaseController) {
    for (const [key, value] of this.autoDisposeControllers) {
      if (value === child) this.autoDisposeControllers.delete(key)
    }
    child.close()
  }

  /** Leaves the page of this controller, also when something else lies on it. */
  popAndBack(result?: Answer) {
    this.routeEntry?.close(result)
  }

  close() {
    if (this.isClosed) return
    this.isClosed = true
    live.delete(this)
    const first = [() => this.onClose(), () => this.extras.clear()]
    this._holdings.release([...first, ...this.onCloseCallbacks.values(), ...this.autoDisposeControllers.values()])
  }

  dispose() {
    this.close()
  }

  private _applyArgument(argument: BaseArgument) {
    this._argument = argument
    if (argument.selectedDate) this.selectedDay = argument.selectedDate
    if (argument.calendar) this.calendar = argument.calendar
    if (argument.current) this._current = argument.current
    this.calendar ??= this._current?.calendar
    this._current ??= this.calendar && calendarSource().getnUserIndex(this.calendar)
    this._current ??= calendarSource().getMainCurrent()
  }
}

/**
 * Constructs the controller, applies its argument or its parent's, then calls `onInit`.
 * Without either it works in the user's main calendar.
 */
export function make<C extends BaseController, P extends unknown[]>(
  type: ControllerType<C, P>,
  options: StartOptions = {},
  ...params: P
): C {
  return start(new type(...params), options)
}

export function start<C extends BaseController>(controller: C, options: StartOptions = {}): C {
  const { prevController, routeEntry = prevController?.routeEntry, ready = painted() } = options
  live.add(controller)
  controller.prevController = prevController
  controller.routeEntry = routeEntry
  controller.arguments = options.arguments ?? prevController?.copyArgument() ?? {}
  runHook(() => controller.onInit())
  runHook(() => controller.firstSight)
  ready.then(() => runHook(() => controller.isClosed || controller.onReady()))
  return controller
}

async function runHook(hook: () => unknown) {
  try {
    await hook()
  } catch (error) {
    debugLog('A page could not start', { error, tag: 'BaseController' })
  }
}
