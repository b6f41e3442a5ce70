/*
 * Checks the folders of calendar 7 with three tags: one fixed, one that is only a user tag, and
 * one that is also used for tasks. Their notes are stored first, then the controller is made and
 * handled as the page would do it. The tests read the order and counts, the effect of deleting,
 * and the choice after a change from outside.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { make } from '#app/kit/controller.ts'
import { topEntry } from '#app/kit/navigation/stack.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { CategoryFoldersController } from './category-folders-controller.ts'

let folders: CategoryFoldersController
let pets: DbTags
let travel: DbTags
let shopping: DbTags

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
  pets = DbTags.of({ calendarUuid: 7, uuid: 1, name: '宠物', tagType: ['fixed'] })
  travel = DbTags.of({ calendarUuid: 7, uuid: 2, name: '旅行', tagType: ['userTags'] })
  shopping = DbTags.of({ calendarUuid: 7, uuid: 3, name: '买菜', tagType: ['userTags', 'task'] })
  const note = (values: Partial<DbMenstruation>) => DbMenstruation.of({ calendarUuid: 7, formName: 'voice_record', ...values })
  // These two count by the tag's id, the note with the keyword “宠物” by its name; hence 2, 1 and 0
  // below.
  const trips = [1, 2].map(() => note({ themeUuids: [travel.getCategoryUniqueId({ prefix: false })] }))
  await saveAll([DbAppsCalendar.of({ uuid: 7 }), pets, travel, shopping, ...trips, note({ keywords: ['宠物'] })])
  folders = make(CategoryFoldersController, { arguments: { current: DbCalendarUserIndex.of({ calendarUuid: 7 }) } })
})
afterEach(() => folders.close())

const shown = () => folders.folders?.map(({ tag, count }) => `${tag.name} ${count}`)

test('deleted tags are no folders any more, but what else they are used for stays', async () => {
  await vi.waitFor(() => expect(shown()).toEqual(['旅行 2', '宠物 1', '买菜 0']))
  // A fixed tag starts edit mode but isn't picked, so the two taps that follow choose exactly
  // travel and shopping.
  folders.holdFolder(pets)
  for (const tag of [travel, shopping]) void folders.openFolder(tag)
  // Not awaited yet, because it waits for the dialog that the next line answers.
  const deleted = folders.deleteSelected()
  // Until the dialog is open there may be no entry to close; the error is caught and the call
  // repeated.
  await vi.waitFor(() => topEntry()!.close(true))
  await deleted
  expect(shown()).toEqual(['宠物 1'])
  expect([travel.isDelete, shopping.isDelete, shopping.tagType]).toEqual([true, false, ['task']])
  expect(folders.isEditMode).toBe(false)
})

test('a tag that another phone deletes is chosen no more', async () => {
  folders.holdFolder(travel)
  expect(folders.selected).toEqual([travel])
  // The tag is still in `picked`; the getter leaves it out because `tags` no longer contains it.
  await Object.assign(travel, { isDelete: true }).save()
  expect(folders.selected).toEqual([])
})
