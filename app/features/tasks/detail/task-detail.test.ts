/*
 * Plays one member editing a task while another changes the same rows in the store. The detail
 * controller runs for real on a local store; only the dialog is replaced, so that a test decides
 * when and how its question is answered. Changes reach the page through its live query, which is
 * why the tests wait for their effects.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { DbCalendarEvent, dbCalendarEvents } from '#app/data/events/db-calendar-event.ts'
import { getChildren } from '#app/data/events/steps.ts'
import { make } from '#app/kit/controller.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { CalendarTaskDetailController } from './calendar-task-detail-controller.ts'

// Hoisted above the imports, so that modules which ask for `matchMedia` while loading already find
// it.
vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))
vi.mock('#app/kit/dialog/dialog.ts', () => ({ confirm: vi.fn() }))

/** What another member's phone has sent. */
const changeElsewhere = defineProcedure('changeElsewhere', (tx, { uuid, ...values }: Partial<DbCalendarEvent>) => {
  // Writes straight to the store, past the controller, which therefore has not accepted the new
  // content and sees it as news.
  tx.put(Object.assign(tx.first(dbCalendarEvents.where({ uuid }))!, values))
  return true
})

let task: DbCalendarEvent
let page: CalendarTaskDetailController

beforeEach(async () => {
  vi.mocked(confirm).mockReset()
  setLoginUserId(2)
  await openLocalStore()
  task = DbCalendarEvent.of({ title: '搬家', calendarUuid: 5, eventType: ['task'] })
  await task.save()
  page = make(CalendarTaskDetailController, { arguments: { argv: task } })
  // Vitest runs the returned function after each test.
  return () => page.close()
})

const deadTime = '2030-05-01 00:00:00.000000'

// In the first two cases the title isn't contested, so her text survives either answer; in the
// last two the answer decides between the titles.
test.each<[string, Partial<DbCalendarEvent>, boolean, string]>([
  ['the deadline, and she takes it', { deadTime }, true, '周六搬家'],
  ['the deadline, and she goes on', { deadTime }, false, '周六搬家'],
  ['the same title, and she takes it', { title: '不搬了', deadTime }, true, '不搬了'],
  ['the same title, and she goes on', { title: '不搬了', deadTime }, false, '周六搬家'],
])('while she writes the title, he changes %s', async (_, theirs, takesTheirs, title) => {
  // Keeps the question open, so that more can happen before it is answered.
  const answer = Promise.withResolvers<boolean>()
  vi.mocked(confirm).mockReturnValue(answer.promise)
  page.write('周六搬家', task)
  await changeElsewhere({ uuid: task.uuid, status: 1 })
  await vi.waitFor(() => expect(confirm).toHaveBeenCalled())
  await changeElsewhere({ uuid: task.uuid, ...theirs })
  // Stores nothing while the question is open; the text is kept and stored, if still wanted, after
  // the answer.
  await page.leave(task)
  answer.resolve(takesTheirs)
  await vi.waitFor(async () => expect(await dbCalendarEvents.where({ title, deadTime, status: 1 }).count()).toBe(1))
  expect(page.textOf(task)).toBe(title)
  // The second change came before the answer, which accepts whatever is stored by then, so no
  // second question follows.
  expect(confirm).toHaveBeenCalledOnce()
})

test('steps that are written fast are added one by one, and go when they are emptied; nobody is asked about it', async () => {
  for (const title of ['打包', '租车', '退房']) {
    page.write(title)
    // Not awaited on purpose: `leave` takes the text out at once, so the next title starts from an
    // empty field while the saves queue up.
    void page.leave()
  }
  expect(await page.leaveAll()).toBe(true)
  await vi.waitFor(() => expect(page.steps.map(({ title }) => title)).toEqual(['打包', '租车', '退房']))
  // A blank text removes the step 租车, but leaves the task its title.
  page.write(' ', page.steps[1])
  page.write(' ', task)
  expect(await page.leaveAll()).toBe(true)
  expect((await getChildren(task)).map(({ title }) => title)).toEqual(['打包', '退房'])
  expect(task.title).toBe('搬家')
  expect(confirm).not.toHaveBeenCalled()
})

test('what was being written in a step that he deletes becomes a new one', async () => {
  page.write('打包')
  await page.leave()
  await vi.waitFor(() => expect(page.steps).toHaveLength(1))
  const [step] = page.steps
  page.write('打包厨房', step)
  // The step vanishes from the list while its text is still unsaved, so the text is added as a
  // step of its own, without a question.
  await changeElsewhere({ uuid: step!.uuid, isDelete: true })
  await vi.waitFor(() => expect(page.steps.map(({ title }) => title)).toEqual(['打包厨房']))
})
