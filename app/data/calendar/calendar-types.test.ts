/*
 * Checks how an event of the server is read and written again, and which gaps make reading fail.
 * Its fixture leaves out the frequency, names a weekday that does not exist and sends the
 * reminders as JSON text.
 */
import { expect, test } from 'vitest'
import { CalendarEvent } from './calendar-types.ts'

const rule = { interval: 2, week_days: ['sun', 'holiday'], skip_rules: { skip_holidays: false, skip_weekends: true } }
const event = {
  id: '1',
  title: '早睡',
  description: '十点前上床',
  time_config: {
    start: { date_time: '2026-06-10 22:00:00.000000', time_of_day: { hour: 22, minute: 0 } },
    end: { date: '2026-06-11' },
    is_all_day: false,
  },
  recur_config: rule,
  remind_config: JSON.stringify({ is_continuous: true, custom_reminders: [{ before_event: { value: 5, unit: 'minutes' } }] }),
}

test('an event of the server is read, and written as it can be read again', () => {
  const read = CalendarEvent.read(event)
  expect(read.recurConfig).toMatchObject({ frequency: 'daily', weekDays: ['sun', 'mon'], skipRules: { skipWeekends: true } })
  // Fallbacks are written out, so "holiday" goes back as "mon", and the reminders go back as an
  // object instead of text.
  expect(CalendarEvent.write(read)).toEqual({
    ...event,
    recur_config: { ...rule, frequency: 'daily', week_days: ['sun', 'mon'] },
    remind_config: {
      default_reminders: [],
      custom_reminders: [{ before_event: { value: 5, unit: 'minutes' } }],
      is_continuous: true,
    },
  })
  expect(CalendarEvent.read(CalendarEvent.write(read))).toEqual(read)
})

// The missing frequency in the last case would pass as "daily"; only the absent skip_rules makes
// it fail.
test.each([
  ['a title', { title: 1 }],
  ['times', { time_config: undefined }],
  ['what is skipped', { recur_config: { interval: 1 } }],
])('an event without %s is refused', (_, change) => {
  expect(() => CalendarEvent.read({ ...event, ...change })).toThrow(TypeError)
})
