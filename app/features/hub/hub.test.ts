/*
 * Tests the tools of the hub against a small catalogue: which are offered, how a changed choice is
 * merged, when a tool was last used, and what happens to the home page when a membership ends.
 * Before each test the store is opened, then five types and a calendar are saved and the routes
 * are set, so the tests share one starting point.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import '#app/shell/reactive-rows.ts'
import { setClock } from '#app/base/clock.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { add, dayStart, now } from '#app/base/time.ts'
import { DbApps, getApp } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { make } from '#app/kit/controller.ts'
import { setRoutes } from '#app/kit/navigation/routes.ts'
import { saveChange } from '#app/kit/save-change.ts'
import { cacheSet } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { followLastUse, tellLastUse } from './home/last-use.ts'
import { MenstruationController } from './home/menstruation-controller.ts'
import { saveTools, toggleTool, toolsOf, toolsWith } from './tools.ts'

/**
 * A route needs a page to count as open; this one fails loudly if a test should really load it.
 */
const page = () => Promise.reject(new Error('Nobody opens it'))

/**
 * The id serves as sort as well, so the catalogue's order is that of the numbers.
 */
const entry = (id: number, form_name: string, optionRoute?: string, children: number[] = []) =>
  DbApps.fromJson({ id, name: '', form_name, sort: id, is_cate: 0, children, options: { homeApps: true, optionRoute } })

let calendar: DbAppsCalendar

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
  for (const app of [
    entry(1, 'baby_home', '/home/babyHome', [4]),
    entry(2, 'calendar_task'),
    entry(3, 'calendar_journal', '/home/dusk-leaf-notes'),
    entry(4, 'baby_growth', undefined, [5]),
    entry(5, 'weight'),
  ])
    await app.save()
  // Of the three chosen, 3 has a route without a page and 99 is no saved type, which leaves 2 to
  // be shown.
  calendar = DbAppsCalendar.of({ attribute: '{"home_menstruation_display":[3,99,2]}' })
  await calendar.save()
  setRoutes(
    {
      '/home/babyHome': { page },
      '/home/menstruation/calendar-task': { page },
      '/home/dusk-leaf-notes': {},
    },
    () => '',
  )
})

test('only tools whose page is open are offered; what the phone cannot show stays chosen', async () => {
  const [baby, task] = [getApp(1)!, getApp(2)!]
  expect(toolsWith('homeApps')).toEqual([baby, task])
  expect(toolsOf(calendar)).toEqual([task])
  await toggleTool(calendar, baby)
  await saveTools(calendar, [baby, task])
  expect(toolsOf(calendar)).toEqual([baby, task])
  // 3 and 99 keep their places although they are not shown; the visible tools fill the places
  // after them in the new order, 1 before 2.
  expect(calendar.getAttrList('home_menstruation_display')).toEqual([3, 99, 1, 2])
})

test('a tool that somebody else chooses or puts away while the order is changed stands so', async () => {
  const [baby, task] = [getApp(1)!, getApp(2)!]
  const before = toolsOf(calendar)
  await saveTools(calendar, [baby])
  // The order was begun from [task] and ends as [task], so it changes nothing itself: baby, added
  // meanwhile, stays, and task, removed meanwhile, doesn't come back.
  await saveTools(calendar, [task], before)
  expect(toolsOf(calendar)).toEqual([baby])
})

// Tool 1 reaches weight through two levels of children; tool 3 has records of its own name.
test.each([
  [1, 'weight'],
  [3, 'calendar_journal'],
])('tool %i was last used when something of its types was recorded, on its own date', async (tool, formName) => {
  const week = add(now(), { days: -7 })
  const record = (date: string, others = {}) =>
    DbMenstruation.of({ calendarUuid: calendar.uuid, formName, date, ...others }).save()
  await record(week)
  // This entry and the next are newer than the one of last week, but one is deleted and the other
  // belongs to another calendar, so neither may win.
  await record(now(), { isDelete: true })
  await record(now(), { calendarUuid: 1 })
  const show = vi.fn()
  const cancel = followLastUse(getApp(tool)!, calendar, show)
  // The stored date comes back with six decimals, hence the cut after the seconds.
  await vi.waitFor(() => expect(show).toHaveBeenLastCalledWith(`${week.slice(0, 19)}.000000`))
  cancel()
})

test('who goes to bed late has written the diary today, also where somebody has begun the next page after midnight', async () => {
  onTestFinished(() => setClock())
  setClock(new ManualClock('2024-03-15T00:30'))
  // With the day ending at 04:00, 00:30 on the 15th still belongs to the 14th. The page of the
  // 15th then lies ahead and must read as today too.
  await cacheSet('endOfDayTime', '2024-01-01T04:00:00.000')
  const tell = (day: string) => tellLastUse(getApp(3)!, dayStart(day))
  expect(['2024-03-13', '2024-03-14', '2024-03-15'].map(tell)).toEqual(['约 2 日前', '今天', '今天'])
})

test('whoever is taken out of the calendar beside his tools comes to these, not to the timeline of another child', async () => {
  setLoginUserId(2)
  // The user is a member of three calendars: 31, which is his own, and 32 and 33 of children.
  const [home, ...children] = [31, 32, 33].map((uuid) => DbCalendarUserIndex.of({ uuid, userId: 2, calendarUuid: uuid }))
  const own = { style: 'privateCalendar', isCanDelete: false, userId: 2 } as const
  await saveAll([home!, DbAppsCalendar.of({ uuid: 31, ...own }), ...children])
  await saveAll(children.map(({ uuid }) => DbAppsCalendar.of({ uuid, style: 'childrenCalendar' })))
  const tools = make(MenstruationController, { arguments: { current: home } })
  // He is looking at the timeline beside the tools, that of child 32.
  tools.pages.jumpToPage(1)
  await saveChange(children[0]!, () => (children[0]!.isDelete = true))
  // The neighbour is now child 33, and that change must have brought the pages back to 0.
  expect([tools.neighbour, tools.pages.page]).toEqual([children[1], 0])
  tools.close()
})
