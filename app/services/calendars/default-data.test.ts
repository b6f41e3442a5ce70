/*
 * Shows that followDefaultData passes over changes of other tables and gathers those of calendars,
 * by counting the workers made for compute under a clock that is moved by hand.
 */
import { expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { eventBus } from '#app/base/events.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { EventTaskSyncState } from '#app/data/app-events/event-task-sync-state.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { setComputeWorker } from '#app/link/compute/compute.ts'
import { LocalWorker } from '#app/link/compute/local-worker.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { followDefaultData } from './default-data.ts'

test('a burst of changes in calendars ends in one check', async () => {
  const clock = new ManualClock('2024-03-05T09:00')
  setClock(clock)
  const makeWorker = vi.fn(() => new LocalWorker())
  setComputeWorker(makeWorker)
  await openLocalStore()
  followDefaultData()
  // Tags are no calendar data, so the handler's instanceof test drops the event and twenty seconds
  // later there is still no worker.
  eventBus.fire(new EventTaskSyncState(new DbTags()))
  await clock.advance(20_000)
  expect(makeWorker).not.toHaveBeenCalled()

  await DbAppsCalendar.of({ uuid: 1 }).save()
  eventBus.fire(new EventTaskSyncState(new DbAppsCalendar()))
  await clock.advance(9_000)
  // At nine seconds this change still falls in the ten-second block that the first one began, so
  // both end in one check.
  await DbAppsCalendar.of({ uuid: 2 }).save()
  expect(makeWorker).not.toHaveBeenCalled()
  await clock.advance(20_000)
  expect(makeWorker).toHaveBeenCalledOnce()
})
