/*
 * Fixes the clock at one morning and checks the order that nearestFirst gives to six countdowns,
 * which are handed over in another order than the expected one.
 */
import { afterEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { nearestFirst } from './nearest-first.ts'

// The manual clock mustn't outlast the test that set it.
afterEach(() => setClock())

test('pinned ones, then what is to come, then what has passed; a birthday is always to come, on 1 March for who was born on 29 February', () => {
  // 2027 has no 29 February, so the birthday from 2024-02-29 falls on this very day and still
  // counts as coming.
  setClock(new ManualClock('2027-03-01T08:30'))
  const event = (title: string, day: string, isPinToTop = 0) =>
    DbCalendarEvent.of({ title, eventTime: `${day} 08:00:00.000000`, isPinToTop })
  const birthday = (title: string, day: string) => {
    const born = event(title, day)
    born.setCountdownDaysCardType('birthday')
    return born
  }
  // The birthday of 28 February was yesterday, so its next one is in 2028, behind tomorrow's
  // event.
  const events = [
    event('pinned', '2020-01-01', 1),
    event('long ago', '2026-01-01'),
    event('yesterday', '2027-02-28'),
    birthday('next year', '2024-02-28'),
    event('tomorrow', '2027-03-02'),
    birthday('today', '2024-02-29'),
  ]
  expect(nearestFirst(events).map(({ title }) => title)).toEqual([
    'pinned', 'today', 'tomorrow', 'next year', 'yesterday', 'long ago',
  ])
})
