/*
 * Drives `followToday` with a manual clock across midnight at the end of a month, and checks that
 * computed texts and periods follow by themselves.
 */
import { expect, test } from 'vitest'
import { computed } from 'vue'
import { setClock } from '#app/base/clock.ts'
import { getFeedTime } from '#app/base/date-texts.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { month, periodsUpToToday } from '#app/kit/charts/periods.ts'
import { followToday } from './follow-today.ts'

test('an open page calls a day 昨天 after midnight, and can be turned to the new month', async () => {
  const clock = new ManualClock('2024-03-31T23:50')
  setClock(clock)
  const stop = followToday()
  const text = computed(() => getFeedTime('2024-03-31 08:00:00.000000'))
  const months = computed(() => periodsUpToToday(month))
  expect([text.value, months.value.at(-1)]).toEqual(['今天 08:00', '2024-03-01'])
  // Twenty minutes from 23:50 lead to 00:10 on 1 April, so both values have to change.
  await clock.advance(20 * 60_000)
  expect([text.value, months.value.at(-1)]).toEqual(['昨天 08:00', '2024-04-01'])
  stop()
})
