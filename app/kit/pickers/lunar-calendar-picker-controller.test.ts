/*
 * Checks how a picked lunar date adapts when its year, month or day is changed.
 */
import { expect, test } from 'vitest'
import { LunarCalendarPickerController } from './lunar-calendar-picker-controller.ts'

test('the 30th becomes the 29th where a month or year is shorter', () => {
  const picked = new LunarCalendarPickerController({ year: 2024, month: 11, day: 30, isLeap: false })
  expect(picked.monthDays).toBe(30)
  picked.setMonth(12)
  // The twelfth month of 2024 has 29 days, so day 30 is cut to 29.
  expect(picked.selectDate).toEqual({ year: 2024, month: 12, day: 29, isLeap: false })
  picked.setDay(5)
  picked.setYear(2099)
  // Day 5 exists in the new year's month too, so it stays.
  expect(picked.selectDate).toEqual({ year: 2099, month: 12, day: 5, isLeap: false })
})

test('a day in a leap month is kept until another one is chosen', () => {
  const leapDay = { year: 2025, month: 6, day: 17, isLeap: true }
  const picked = new LunarCalendarPickerController(leapDay)
  expect(picked.selectDate).toEqual(leapDay)
  picked.setDay(19)
  // Year and month stay, but choosing a day drops the leap mark.
  expect(picked.selectDate).toEqual({ ...leapDay, day: 19, isLeap: false })
})
