/*
 * Checks the wording for each span of time against a clock that stands still, so the expected
 * texts don't depend on when the test runs. The duration is subtracted from 10:00, which puts a
 * negative one in the future.
 */
import { afterEach, expect, test } from 'vitest'
import { setClock } from './clock.ts'
import { ManualClock } from './manual-clock.ts'
import { timeAgo } from './relative-time.ts'
import { add } from './time.ts'

afterEach(() => setClock())

test.each([
  [{ seconds: 44 }, '刚刚'],
  [{ seconds: -90 }, '刚刚'],
  [{ seconds: 60 }, '约1分钟前'],
  [{ minutes: 5 }, '5 分前'],
  [{ minutes: 60 }, '约1小时前'],
  [{ hours: 23 }, '约 23 小时前'],
  [{ hours: 47 }, '约1天前'],
  [{ days: 29 }, '约 29 日前'],
  [{ days: 45 }, '约1个月前'],
  [{ days: 100 }, '约 3 月前'],
  [{ days: 400 }, '约1年前'],
  [{ days: 1100 }, '约 3 年前'],
])('%j ago: %s', (duration, text) => {
  setClock(new ManualClock('2024-03-14T10:00'))
  expect(timeAgo(add('2024-03-14 10:00:00.000000', Temporal.Duration.from(duration).negated()))).toBe(text)
})
