/*
 * Runs both controllers against local tables with a clock that is moved by hand, so that minutes
 * pass without waiting. Users 2 and 3 have places in the same calendar, and the login decides
 * whose count is seen as running. Closing a controller and making another stands for leaving the
 * page or for the end of the app. Live queries deliver later, which is why their results are
 * awaited with `vi.waitFor`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation, dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { FetalMovementModel } from '#app/data/menstruation/pregnancy/fetal-movement-model.ts'
import { make } from '#app/kit/controller.ts'
import * as dialogs from '#app/kit/dialog/dialog.ts'
import { draftNamed } from '#app/store/db-drafts.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { UterineContractionRecordController } from './contractions/uterine-contraction-record-controller.ts'
import { FetalMovementCountingController } from './movements/fetal-movement-counting-controller.ts'

// Has to be hoisted: the imported modules are evaluated before the ordinary lines of this test,
// and the stub must be there by then.
vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))

const minutes = 60_000
let clock: ManualClock
let home: DbCalendarUserIndex

const placeOf = (userId: number) => DbCalendarUserIndex.of({ calendarUuid: 1, userId, uuid: userId })

beforeEach(async () => {
  setClock((clock = new ManualClock('2026-05-15T22:10')))
  setLoginUserId(2)
  await openLocalStore()
  await openMirrors()
  home = placeOf(2)
  await saveAll([DbAppsCalendar.of({ uuid: 1, remoteId: 10 }), home, placeOf(3)])
  // Every question is answered with yes, so `end` goes through without a dialog.
  vi.spyOn(dialogs, 'confirm').mockResolvedValue(true)
})
afterEach(() => setClock())

const openMovements = () => make(FetalMovementCountingController, { arguments: { current: home } })
const openContractions = () => make(UterineContractionRecordController, { arguments: { current: home } })

const historyOf = ({ history }: FetalMovementCountingController) =>
  history.map((record) => record.getContext(FetalMovementModel)!.taps.length)

test('an hour goes on where the phone left it, and its taps within five minutes are one movement', async () => {
  const first = openMovements()
  await first.tap()
  // The tap before only begins the hour. These three fall at 22:11, 22:14 and 22:16, and the one
  // after the loop is taken back.
  for (const wait of [1, 3, 2]) {
    await clock.advance(wait * minutes)
    await first.tap()
  }
  await first.tap()
  await first.takeBack()
  first.close()
  // With the 6 minutes from the loop 20.5 are over, so 39.5 are left, which the question shows as
  // 39.
  await clock.advance(14.5 * minutes)

  const next = openMovements()
  await vi.waitFor(() => expect(next.running?.taps).toHaveLength(3))
  // 22:14 is within five minutes of 22:11 and belongs to it; 22:16 is a full five minutes after
  // 22:11 and begins the second movement.
  expect(next.running!.movements).toHaveLength(2)
  await next.end()
  expect(dialogs.confirm).toHaveBeenCalledWith('确定要结束吗？', expect.stringContaining('再坚持39分钟'), expect.anything())
  await vi.waitFor(() => expect(historyOf(next)).toEqual([3]))
  expect(next.running).toBeUndefined()
})

test('movements count on when the phone\'s clock is put back', () => {
  const taps = ['22:10', '21:20', '21:24', '21:25'].map((time) => `2026-05-15 ${time}:00.000000`)
  // The step back from 22:10 to 21:20 begins a new movement. 21:24 still belongs to 21:20, while
  // 21:25 is five minutes after it and counts again.
  expect(FetalMovementModel.fromJson({ click_time_list: taps }).movements).toEqual([taps[0], taps[1], taps[3]])
})

test('others see what was counted, never that it is being counted; an hour that was left is over for its mother, too', async () => {
  const hers = openMovements()
  await hers.tap()
  await hers.tap()
  hers.close()
  setLoginUserId(3)
  const his = openMovements()
  // The record still has its mark, but it belongs to user 2, so for user 3 it is history at once,
  // with the one tap after the beginning.
  await vi.waitFor(() => expect(historyOf(his)).toEqual([1]))
  expect(his.running).toBeUndefined()
  his.close()
  setLoginUserId(2)
  // Puts the end of the hour behind the clock: nothing remains, so the new page doesn't go on with
  // the record but closes it, and the mark is gone from the table, too.
  await clock.advance(61 * minutes)
  const later = openMovements()
  await vi.waitFor(() => expect(historyOf(later)).toEqual([1]))
  expect(later.running).toBeUndefined()
  await vi.waitFor(async () => expect((await dbMenstruations.where().first())!.indexWords).toEqual([]))
})

test('what was begun by mistake leaves nothing', async () => {
  const controller = openMovements()
  await controller.tap()
  // Nothing was counted after the beginning, so the record is deleted and doesn't reach the
  // history.
  await controller.end()
  expect([controller.running, historyOf(controller)]).toEqual([undefined, []])
})

test('intervals run from start to start, and a contraction that can\'t be stored stays as it ended', async () => {
  const controller = openContractions()
  // Each round is one minute of contraction and then a pause, so the starts are 22:10, 22:15 and,
  // after the loop, 22:21. That gives the intervals 0, 300 and 360 seconds, listed below with the
  // latest first.
  for (const wait of [4, 5]) {
    controller.toggle()
    await clock.advance(minutes)
    await controller.toggle()
    await clock.advance(wait * minutes)
  }
  controller.toggle()
  await clock.advance(minutes)
  // Only one save fails; `leave` tries again below and succeeds.
  const save = vi.spyOn(DbMenstruation.prototype, 'save').mockRejectedValueOnce(new Error('full'))
  await controller.toggle()
  save.mockRestore()
  await clock.advance(minutes)
  // Two minutes have passed since the start, but the end was set at the first attempt and stays.
  expect(controller.running?.duration).toBeCloseTo(minutes, 0)
  expect(await controller.leave()).toBe(true)
  await vi.waitFor(() => {
    const [contractions] = [...controller.days.values()]
    expect(contractions!.map(({ interval, duration }) => [interval, Math.round(duration / minutes)])).toEqual([
      [360, 1],
      [300, 1],
      [0, 1],
    ])
  })
})

test('a contraction that the end of the app cut off is there as far as it was timed', async () => {
  const killed = openContractions()
  killed.toggle()
  await clock.advance(minutes)
  killed.close()
  // The closed page no longer moves its last seen time, so the contraction keeps its one minute
  // and doesn't grow to 31.
  await clock.advance(30 * minutes)
  const controller = openContractions()
  await vi.waitFor(() => {
    const contractions = [...controller.days.values()].flat()
    expect(contractions.map(({ duration }) => Math.round(duration / minutes))).toEqual([1])
  })
  // Once the contraction is a record its draft is empty, so another opening wouldn't store it
  // again.
  expect([controller.running, draftNamed('contraction 1').value]).toEqual([undefined, ''])
})
