/*
 * Runs the gallery controller and its page query against a local store opened afresh for each
 * test, with the clock held in the middle of May 2024. Photos are saved as rows of calendar 7, the
 * controller is switched or followed, and the tests wait until the live results reach the expected
 * state. They cover paging, keywords and themes, and the pictures by day.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import type { Day } from '#app/base/time.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { TagTopic } from '#app/data/tag/tag-topic.ts'
import { make } from '#app/kit/controller.ts'
import { buildPageGalleryQuery } from '#app/services/records/queries.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll, setObserve } from '#app/store/row.ts'
import { GalleryController } from './gallery-controller.ts'

// Set before any row is made, so that the change of the topic's keywords in the first test can
// reach the controller's watcher.
setObserve(shallowReactive)

let gallery: GalleryController
let topic: DbTags

/**
 * Replaces the whole topic object, so a keyword left out of the call is gone from the topic.
 */
const choose = (...keywords: string[]) => topic.setAttrObj(Object.assign(new TagTopic(), { keywords }))
/**
 * The other fields are spread last, which lets a test override the record types as well as add
 * keywords or themes.
 */
const photo = (uuid: number, date: string, others = {}) =>
  DbMenstruation.of({ calendarUuid: 7, uuid, date: `2024-${date}`, recordType: ['voice_record', 'voice_record_image'], ...others })

beforeEach(async () => {
  setClock(new ManualClock('2024-05-15T15:00'))
  await openLocalStore()
  await openMirrors()
  topic = DbTags.of({ calendarUuid: 7, name: '照片', uuid: 2222222202 })
  topic.setDefaultTheme()
  choose('宝宝', '旅行')
  await saveAll([DbAppsCalendar.of({ uuid: 7 }), topic])
  gallery = make(GalleryController, { arguments: { current: DbCalendarUserIndex.of({ calendarUuid: 7 }) } }, topic)
})
afterEach(() => gallery.close())

/**
 * Works only after the switch to the list, as there is no list before it.
 */
const shown = () => gallery.galleryList!.rows.map(({ uuid }) => uuid)

// The first page has 40 rows, so the second begins in the middle of the 60 that share a second: 60
// to 21, then 20 to 1, then the older 61.
test('the list reaches the oldest picture over a dozen of one second, and shows those of the chosen keywords', async () => {
  const sameSecond = Array.from({ length: 60 }, (_, index) => photo(index + 1, '03-01 10:00:00.000000'))
  await saveAll([...sameSecond, photo(61, '02-01 10:00:00.000000', { keywords: ['宝宝'], themeUuids: ['2303'] })])
  // The newest of all and with the right keyword, but without the image type: it would head the
  // list if the query let it in.
  await photo(62, '04-01 10:00:00.000000', { recordType: ['voice_record'], keywords: ['宝宝'] }).save()
  gallery.switchViewMode('list')
  await vi.waitFor(() => expect(shown()).toHaveLength(40))
  await gallery.galleryList!.load()
  expect(shown()).toEqual(Array.from({ length: 60 }, (_, index) => 60 - index).concat(61))
  gallery.keywords.toggle('宝宝')
  await vi.waitFor(() => expect(shown()).toEqual([61]))
  // Taking the chosen word out of the topic also empties the choice, and the list starts again
  // with its first 40.
  choose('旅行')
  await vi.waitFor(() => expect([gallery.keywords.chosen, shown().length]).toEqual([[], 40]))
})

test('a chosen theme has all its photos, whatever their words say', async () => {
  const travel = DbTags.of({ calendarUuid: 7, name: '旅行', uuid: 2222222305, tagType: [DbTagType.fixedTheme] })
  // Photo 1 has the theme but no keyword, so matching by words alone would not find it.
  await saveAll([travel, photo(1, '05-02 08:00:00.000000', { themeUuids: ['2222222305'] }), photo(2, '05-03 08:00:00.000000')])
  gallery.keywords.toggle('旅行')
  gallery.switchViewMode('list')
  await vi.waitFor(() => expect(shown()).toEqual([1]))
})

test('on the page of a topic its own name finds the photos that have it as a word', async () => {
  const cat = DbTags.of({ calendarUuid: 7, name: '猫', uuid: 9, tagType: [DbTagType.userTheme] })
  const themeUuids = [cat.generateNewCategoryUniqueId()]
  // Both photos belong to the topic, so only the search for the word can tell them apart.
  await saveAll([cat, photo(1, '05-02 08:00:00.000000', { themeUuids }), photo(2, '05-03 08:00:00.000000', { themeUuids, keywords: ['猫'] })])
  expect(await buildPageGalleryQuery({ uuid: 7 }, cat, ['猫']).values('uuid')).toEqual([2])
})

test('a day of the calendar shows its earliest picture, and the next one when that is deleted', async () => {
  const [first, second] = [photo(1, '05-02 08:00:00.000000'), photo(2, '05-02 09:00:00.000000')]
  // Saved out of order, so the earliest can't win by its place in the store. The third lies on the
  // first moment after May and tests the month's upper end.
  await saveAll([second, first, photo(3, '06-01 00:00:00.000000')])
  let days: [Day, number][] = []
  const stop = gallery.followMonth('2024-05-01', (found) => (days = [...found].map(([day, { uuid }]) => [day, uuid])))
  await vi.waitFor(() => expect(days).toEqual([['2024-05-02', 1]]))
  await first.delete()
  await vi.waitFor(() => expect(days).toEqual([['2024-05-02', 2]]))
  // The controller doesn't own this query, so closing the gallery would not end it.
  stop()
})
