import { expect, test } from 'vitest'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { BigEventPublishController } from './big-event-publish-controller.ts'

const fieldOf = (calendarUuid: number) =>
  make(BigEventPublishController, { arguments: { current: DbCalendarUserIndex.of({ calendarUuid }) } }).textController

test('half a text is there again in its own calendar, and in no other', async () => {
  await openLocalStore()
  await openMirrors()
  for (const uuid of [7, 8]) await DbAppsCalendar.of({ uuid }).save()
  fieldOf(7).text = '只写给自己的话'
  expect(fieldOf(8).text).toBe('')
  expect(fieldOf(7).text).toBe('只写给自己的话')
})
