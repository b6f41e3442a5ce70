/*
 * Checks three ways to write a duration; parts of a second are cut off, and the short form shows
 * hours only from two hours on.
 */
import { expect, test } from 'vitest'
import { toChineseHHMM, toHHMMSS, toMMSS } from './durations.ts'

const minutes = (count: number) => count * 60_000

test.each([
  [minutes(90), '01:30:00', '90:00', '1小时30分钟'],
  [minutes(120) + 5000, '02:00:05', '02:00:05', '2小时0分钟'],
  [61_000, '00:01:01', '01:01', '1分钟'],
  [59_900, '00:00:59', '00:59', '59秒'],
])('%d ms', (duration, hours, short, chinese) => {
  expect([toHHMMSS(duration), toMMSS(duration), toChineseHHMM(duration)]).toEqual([hours, short, chinese])
})
