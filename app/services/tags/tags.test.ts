/*
 * Exercises TagServices against a real local store: first how a tag is looked up by its various
 * keys, then how words and themes are counted across records. The store and mirrors are opened
 * before each test, but service instances live in a map of the module, so both tests get the same
 * one for calendar 1.
 */
import { beforeEach, expect, test } from 'vitest'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { saveAll } from '#app/store/row.ts'
import { TagServices } from './tag-services.ts'

const calendar = DbAppsCalendar.of({ uuid: 1 })

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
})

test('a tag is found at once by its name and its page id, as soon as it is there and as long as it is', async () => {
  const service = TagServices.getCalendarInstance({ calendar })
  expect(service.getTag('旅行')).toBeUndefined()
  const tag = await service.addTag('旅行', 'userTheme')
  const pageId = tag.getCategoryUniqueId({ prefix: false })
  await tag.save()
  // The last key matches only after getTag has taken "id:" off.
  for (const key of ['旅行', pageId, tag.getCategoryUniqueId(), `id:${pageId}`]) expect(service.getTag(key)).toBe(tag)
  // The lookup is bound to one calendar, so the same name isn't found in calendar 2.
  expect(TagServices.getCalendarInstance({ uuid: 2 }).getTag('旅行')).toBeUndefined()
  await Object.assign(tag, { isDelete: true }).save()
  expect(service.getTag('旅行')).toBeUndefined()
})

test('the words and themes that come most often come first', async () => {
  const service = TagServices.getCalendarInstance({ calendar })
  const [walk, trip] = [await service.addTag('遛弯', 'userTheme'), await service.addTag('旅行', 'userTheme')]
  const walkPage = walk.getCategoryUniqueId({ prefix: false })
  const notes = [
    { theme: ['散步', ''], themeUuids: [walkPage] },
    { theme: ['散步'], themeUuids: [walkPage, '404'] },
    { theme: [`id:${trip.getCategoryUniqueId()}`] },
    { theme: ['删掉了的'] },
  ]
  await saveAll(notes.map((note) => DbMenstruation.of({ calendarUuid: 1, ...note, indexWords: ['奶', '奶瓶', ...note.theme] })))
  // Page ids win over names, so the first two records count for 遛弯 although they say 散步. '404' and
  // the deleted theme match no tag and drop out; the third record has only a name with "id:",
  // which leads to 旅行.
  expect(await service.getMostFrequentThemes()).toEqual([
    { keyword: '遛弯', count: 2 },
    { keyword: '旅行', count: 1 },
  ])
  // 奶 is in all four records too, but words of one character are left out.
  expect((await service.getHighFrequencyWords()).slice(0, 2)).toEqual([
    { keyword: '奶瓶', count: 4 },
    { keyword: '散步', count: 2 },
  ])
})
