/*
 * Checks two layers of entering a sleep by hand: the table drives placeTimes directly, and the
 * last two tests drive SleepForm, which calls it. In those, a second form takes over what
 * getEntered of the first returned, standing in for a restart of the app between two steps.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { toTimeOfDay } from '#app/base/time-of-day.ts'
import { SleepForm } from './payload-forms.ts'
import { placeTimes } from './place-times.ts'

// placeTimes asks now() which nights are over: at 09:00 the night from 14 23:00 to 15 07:00 is,
// while a sleep starting on 15 23:00 hasn't begun.
beforeEach(() => setClock(new ManualClock('2026-05-15T09:00')))
afterEach(() => setClock())

const night = ['14 23:00', '15 07:00']
const nap = ['13 13:00', '13 14:00']

test.each([
  ['06:00', '07:30', 'entered', 15, [], ['15 06:00', '15 07:30']],
  ['23:00', '07:00', 'entered for an earlier day', 13, [], ['13 23:00', '14 07:00']],
  ['23:00', '07:00', 'entered in the morning', 15, [], night],
  ['21:00', '23:50', 'entered in the morning', 15, [], ['14 21:00', '14 23:50']],
  ['00:30', '07:00', 'instead of a night entered in the morning', 15, night, ['15 00:30', '15 07:00']],
  ['00:30', '07:00', 'instead of a night timed from the evening', 14, night, ['15 00:30', '15 07:00']],
  ['23:50', '06:40', 'instead of a sleep after midnight', 15, ['15 00:10', '15 06:40'], ['14 23:50', '15 06:40']],
  ['23:40', '00:05', 'instead of a nap just after midnight', 13, ['13 00:10', '13 00:40'], ['12 23:40', '13 00:05']],
  ['15:00', '16:00', 'instead of an earlier nap', 13, nap, ['13 15:00', '13 16:00']],
  ['13:00', '14:00', 'instead of a night', 14, night, ['14 13:00', '14 14:00']],
  ['12:50', '14:00', 'in an entry of another day that was timed anew', 2, nap, ['13 12:50', '13 14:00']],
])('%s to %s %s', (start, end, _, day, before, placed) => {
  const toTime = (text?: string) => text && `2026-05-${text}:00.000000`
  // An empty list leaves both times undefined, so nothing is shared and only the entry's day and
  // the clock decide.
  const [startTimer, endTimer] = before.map(toTime)
  // placeTimes compares days as text, so day 2 has to be written 02.
  const place = { day: `2026-05-${String(day).padStart(2, '0')}`, before: { startTimer, endTimer } }
  const times = placeTimes(toTimeOfDay(start)!, toTimeOfDay(end)!, place)
  expect([times.startTimer, times.endTimer]).toEqual(placed.map(toTime))
})

// After the first step 15:00 to 14:00 is read as 12 15:00 to 13 14:00, which covers the old nap.
// Measured against that, 15:00 to 16:00 would land on the 12th; measured against the nap kept in
// "before", it stays on the 13th.
test('two steps of a correction mean what stood there first, also when the app was killed between them', () => {
  const killed = new SleepForm()
  killed.setValue({ start_timer: '2026-05-13 13:00:00', end_timer: '2026-05-13 14:00:00' })
  killed.setByHand('2026-05-13', toTimeOfDay('15:00'), toTimeOfDay('14:00'))
  const form = new SleepForm()
  form.setValue(killed.getEntered())
  form.setByHand('2026-05-13', toTimeOfDay('15:00'), toTimeOfDay('16:00'))
  expect(form.getValue()).toEqual({ start_timer: '2026-05-13 15:00:00', end_timer: '2026-05-13 16:00:00' })
})

test('one time by hand is no running timer, also after the app was killed', () => {
  const killed = new SleepForm()
  killed.isByHand = true
  killed.setByHand('2026-05-15', { hour: 6, minute: 0 })
  const form = new SleepForm()
  // Having a "before", even an empty one, makes getEntered write is_by_hand, from which setValue
  // restores the flag. Without it a lone start would pass as a running timer.
  form.setValue(killed.getEntered())
  const faults: string[] = []
  expect(form.verifyInput((fault) => faults.push(fault))).toBe(false)
  expect(faults).toEqual(['结束时间不能为空!'])
})
