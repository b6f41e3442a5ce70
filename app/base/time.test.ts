/*
 * Checks the text form of local times: reading, the current time, calendar steps and epoch
 * conversion. Tests that depend on the zone set it themselves, and the clock is put back after
 * each test, so results don't hang on the device or the order of tests.
 */
import { afterEach, describe, expect, test } from 'vitest'
import { setClock } from './clock.ts'
import { ManualClock } from './manual-clock.ts'
import * as time from './time.ts'

/**
 * The zone is set for the whole process, so run has to finish synchronously: finally puts the old
 * one back as soon as it returns.
 */
const inZone = (name: string, run: () => void) => {
  const before = process.env.TZ
  process.env.TZ = name
  try {
    run()
  } finally {
    process.env.TZ = before
  }
}

afterEach(() => setClock())

test('now is local, has microseconds and never repeats', () => {
  setClock(new ManualClock('2024-03-05T00:09:10.123Z'))
  inZone('Asia/Shanghai', () => {
    // The clock stands still, so the second reading is moved on by one microsecond to stay
    // distinct.
    expect([time.now(), time.now()]).toEqual(['2024-03-05 08:09:10.123000', '2024-03-05 08:09:10.123001'])
  })
})

test('now follows a clock that was set back', async () => {
  const clock = new ManualClock('2024-03-05T12:00')
  setClock(clock)
  time.now()
  await clock.advance(-3_600_000)
  expect(time.now()).toBe('2024-03-05 11:00:00.000000')
})

test.each([
  ['2024-03-05 08:09:10.123456', '2024-03-05 08:09:10.123456'],
  ['2024-03-05T08:09:10.12', '2024-03-05 08:09:10.120000'],
  ['2024-03-05 08:09', '2024-03-05 08:09:00.000000'],
  ['2024-03-05', '2024-03-05 00:00:00.000000'],
  ['2024-03-05T23:30:00Z', '2024-03-06 07:30:00.000000'],
  ['2024-03-05 08:00:00-05:00', '2024-03-05 21:00:00.000000'],
  ['2024-02-30', undefined],
  ['0000-00-00 00:00:00', undefined],
  ['soon', undefined],
  ['', undefined],
  [null, undefined],
])('%j reads as %j', (text, expected) => {
  // Text with a zone is converted: 08:00 at -05:00 is 13:00 UTC and 21:00 in Shanghai. Text
  // without one keeps its hours.
  inZone('Asia/Shanghai', () => expect(time.parseTime(text)).toBe(expected))
})

describe('around a clock change', () => {
  test('days are counted on the calendar', () => {
    inZone('America/New_York', () => {
      // This day has 23 hours in New York, so counting full 24-hour spans would give 0.
      expect(time.daysBetween('2024-03-10', '2024-03-11')).toBe(1)
      expect(time.mondayOf('2024-03-10 23:30:00.000000')).toBe('2024-03-04')
      expect(time.sundayOf('2024-11-03 00:10:00.000000')).toBe('2024-11-03')
      // This day has 25 hours; adding 24 hours instead of a calendar day would end at 23:30 on the
      // same date.
      expect(time.add('2024-11-03 00:30:00.000000', { days: 1 })).toBe('2024-11-04 00:30:00.000000')
    })
  })

  test('today is the day that the device shows', () => {
    // It is 23:30 on the 3rd in New York and 12:30 on the 4th in Shanghai.
    setClock(new ManualClock('2024-11-04T04:30:00Z'))
    inZone('America/New_York', () => expect(time.today()).toBe('2024-11-03'))
    inZone('Asia/Shanghai', () => expect(time.today()).toBe('2024-11-04'))
  })

  test('an epoch time goes both ways', () => {
    inZone('America/New_York', () => {
      const text = time.fromEpoch(Date.parse('2024-03-10T07:30:00Z'))
      expect(text).toBe('2024-03-10 03:30:00.000000')
      expect(time.toEpoch(text)).toBe(Date.parse('2024-03-10T07:30:00Z'))
    })
  })
})

test('months end where the calendar ends them', () => {
  expect(time.add('2024-01-31 10:00:00.000000', { months: 1 })).toBe('2024-02-29 10:00:00.000000')
  expect(time.monthEnd('2023-02-11')).toBe('2023-02-28')
  // Goes to the first of the month before stepping back, so the 31st has no effect.
  expect(time.previousMonth('2024-01-31 10:00:00.000000')).toBe('2023-12-01')
  // Month 13 runs on to 2025-01-01, and day 0 then steps back one day.
  expect(time.dayFrom(2024, 13, 0)).toBe('2024-12-31')
})
