import { afterEach, beforeEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { toTimeOfDay } from '#app/base/time-of-day.ts'
import { SleepForm } from './payload-forms.ts'

beforeEach(() => setClock(new ManualClock('2026-05-15T09:00')))
afterEach(() => setClock())

test.each([
  ['2026-05-15', '06:00', '07:30', '2026-05-15 06:00:00', '2026-05-15 07:30:00'],
  ['2026-05-13', '23:00', '07:00', '2026-05-13 23:00:00', '2026-05-14 07:00:00'],
  ['2026-05-15', '23:00', '07:00', '2026-05-14 23:00:00', '2026-05-15 07:00:00'],
])('on %s, %s to %s by hand is one sleep that is over', (day, start, end, start_timer, end_timer) => {
  const form = new SleepForm()
  form.setByHand(day, toTimeOfDay(start), toTimeOfDay(end))
  expect(form.getValue()).toEqual({ start_timer, end_timer })
})

test('one time by hand is no running timer, also after the app was killed', () => {
  const killed = new SleepForm()
  killed.isByHand = true
  killed.setByHand('2026-05-15', { hour: 6, minute: 0 })
  const form = new SleepForm()
  form.setValue(killed.getEntered())
  const faults: string[] = []
  expect(form.verifyInput((fault) => faults.push(fault))).toBe(false)
  expect(faults).toEqual(['结束时间不能为空!'])
})
