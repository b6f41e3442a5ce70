/*
 * Checks the life of a controller: how its argument settles calendar and member, what a child
 * takes over from its parent, and in which order things end. A small calendar source stands in for
 * the service, and controllers that log their names show the order of closing. The set of live
 * controllers is shared by all tests here, so each test has to leave it empty.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '#app/base/events.ts'
import { setCalendarSource, type Calendar, type Member } from './calendar-source.ts'
import { BaseController, liveControllers, make, type BaseArgument } from './controller.ts'

const placeIn = (uuid: number) => ({ calendar: { uuid } }) as Member
const main = placeIn(1)
const family = placeIn(2)
/**
 * The user has no place in this one, so the lookup finds nothing and the main place is taken.
 */
const foreign = { uuid: 3 } as Calendar

beforeEach(() =>
  setCalendarSource({
    getMainCurrent: () => main,
    // Compares calendars by identity: a copy with the same uuid would not be found.
    getnUserIndex: (calendar) => (calendar ? [main, family].find((place) => place.calendar === calendar) : main),
  }),
)

// Without an argument the source goes back to the one that knows nobody. The list of live
// controllers is a copy, so closing them while looping skips none.
afterEach(() => {
  setCalendarSource()
  for (const controller of liveControllers()) controller.close()
})

test('an argument decides which calendar and member a page works with', () => {
  // With an empty argument the calendar stays undefined although the main member is found, because
  // the calendar is filled in before that last fallback.
  const cases: [BaseArgument, Calendar | undefined, Member][] = [
    [{}, undefined, main],
    [{ calendar: family.calendar }, family.calendar, family],
    [{ current: family }, family.calendar, family],
    [{ calendar: foreign }, foreign, main],
  ]
  for (const [argument, calendar, current] of cases) {
    const page = make(BaseController, { arguments: argument })
    expect([page.calendar, page.current]).toEqual([calendar, current])
  }
})

test('a child works where its parent does, unless it is sent to another calendar', () => {
  const parent = make(BaseController, { arguments: { current: family, argv: 7, selectedDate: '2024-02-29' } })
  // Without arguments of its own, the child gets its parent's copy, which names the parent as
  // `controller`.
  const child = make(BaseController, { prevController: parent })
  expect(child).toMatchObject({ current: family, selectedDay: '2024-02-29', arguments: { argv: 7 } })
  expect(child.arguments.controller).toBe(parent)
  // Another calendar makes the copy leave out the current member, so it is looked up anew;
  // otherwise family would stay current in the main calendar.
  const elsewhere = make(BaseController, { arguments: parent.copyArgument({ calendar: main.calendar }) })
  expect(elsewhere.current).toBe(main)
})

test('overridden setters meet a finished object, and plain fields are reactive', () => {
  class Counting extends BaseController {
    seen: unknown[] = []
    count = 0
    /**
     * `make` applies the argument after construction, so `seen` already exists here. If the base
     * constructor applied it, this push would meet undefined.
     */
    override set arguments(argument: BaseArgument) {
      super.arguments = argument
      this.seen.push(argument.argv)
    }
    /**
     * Getter and setter are one property: overriding the setter alone would hide the inherited
     * getter.
     */
    override get arguments() {
      return super.arguments
    }
    override onInit() {
      // The watcher runs synchronously, so the 5 is there without waiting for a tick.
      this.addEver(() => this.count, (count) => this.seen.push(count))
    }
  }
  const page = make(Counting, { arguments: { argv: 'first' } })
  page.count = 5
  expect(page.seen).toEqual(['first', 5])
})

class Tidy extends BaseController {
  readonly log: string[]
  readonly name: string
  constructor(log: string[], name = 'page') {
    super()
    this.log = log
    this.name = name
  }
  override onClose() {
    this.log.push(this.name)
  }
}

test('closing releases everything once and in order, whatever fails on the way', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const log: string[] = []
  const page = make(Tidy, {}, log)
  // Owned first but ended last: controllers are held as a kind of their own, released after the
  // disposables.
  page.own(make(Tidy, {}, log, 'owned controller'))
  page.own(() => log.push('disposable'))
  // This failure must not keep the rest from being released.
  page.own(() => {
    throw new Error('stuck')
  })
  page.findController(Tidy, 'row', () => new Tidy(log, 'child'))
  page.onCloseCallbacks.set('x', () => log.push('callback'))
  // No such event is fired, so "heard" must not turn up in the log.
  page.eventListen(Date, () => log.push('heard'))
  page.close()
  // The second call returns at once, as the controller is already marked closed.
  page.close()
  expect(log).toEqual(['page', 'callback', 'child', 'disposable', 'owned controller'])
  expect(liveControllers()).toEqual([])
})

test('what a page drops ends at once, and not again with the page', () => {
  const page = make(BaseController)
  const [dropped, kept] = [page.own(vi.fn()), page.own(vi.fn())]
  page.drop(dropped)
  expect([dropped, kept].map(({ mock }) => mock.calls.length)).toEqual([1, 0])
  page.close()
  expect([dropped, kept].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
})

test('what a page opens after it was closed ends at once', async () => {
  const page = make(BaseController)
  page.close()
  const ended = vi.fn()
  const heard = vi.fn()
  page.own(ended)
  page.eventListen(Date, heard)
  eventBus.fire(new Date())
  // Gives a listener that hears a moment later the chance to be counted before the check.
  await Promise.resolve()
  expect([ended.mock.calls.length, heard.mock.calls.length]).toEqual([1, 0])
})

test('children are made once for a key, and a replaced one still ends with its parent', () => {
  const log: string[] = []
  const page = make(BaseController)
  const first = page.findController(Tidy, 1, () => new Tidy(log, 'first'))
  // The key is taken, so the second factory isn't even called.
  expect(page.findController(Tidy, 1, () => new Tidy(log))).toBe(first)
  expect(page.findControllerOrNull(Tidy, 2)).toBeUndefined()
  // The replaced child isn't closed now but passes to the things the page owns. These end after
  // the children still under a key, hence "second" before "first".
  page.addAutoDisposeController(new Tidy(log, 'second'), 1)
  page.close()
  expect(log).toEqual(['second', 'first'])
})
