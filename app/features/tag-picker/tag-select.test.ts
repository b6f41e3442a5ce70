/*
 * Drives `TagSelectController` without its view: a test types by setting `text`, moves the clock
 * by hand and reads `displayed`. Tags are stored in the local store, and calendar 7 is the one the
 * picker belongs to. The tests cover the three ways a picker can go: free search with new tags, a
 * fixed offer, and a failed save.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { dbTags, DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { make } from '#app/kit/controller.ts'
import { notices } from '#app/kit/feedback/snackbar.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { TagSelectController, type TagChoice } from './tag-select-controller.ts'

// Hoisted above the imports, so that `matchMedia` already exists while the imported modules load.
vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))

const clock = new ManualClock('2027-01-02T08:00')

beforeEach(async () => {
  setClock(clock)
  await openLocalStore()
  await openMirrors()
  await DbAppsCalendar.of({ uuid: 7 }).save()
})
afterEach(() => setClock())

/**
 * Saves new tags unless the test says otherwise, as `choice` is spread last.
 */
const open = (choice: Partial<TagChoice> = {}) =>
  make(TagSelectController, { arguments: { current: DbCalendarUserIndex.of({ calendarUuid: 7 }) } }, {
    tagType: DbTagType.voiceRecord,
    isSave: true,
    ...choice,
  })

const namesOf = (tags: readonly DbTags[] = []) => tags.map(({ name }) => name)

test('what is typed finds tags of the calendar; what is not there can be made, and is picked with the others', async () => {
  await DbTags.of({ uuid: 1, name: '海边', calendarUuid: 7 }).save()
  await DbTags.of({ uuid: 2, name: '海边的家', calendarUuid: 8 }).save()
  const picker = open()
  picker.text = '海'
  // Exactly the pause after which `hear` starts its search; with less, nothing would be looked up.
  await clock.advance(300)
  await vi.waitFor(() => expect(namesOf(picker.displayed)).toEqual(['海边']))
  picker.toggleTag(picker.displayed[0]!)
  picker.text = ' #外婆 家 '
  expect(await picker.create()).toBeUndefined()
  // `create` has emptied the text, so the list falls back to `atHand`: nothing was offered, which
  // leaves the two picked tags.
  await vi.waitFor(() => expect(namesOf(picker.displayed)).toEqual(['海边', '外婆家']))
  // With no text left, `confirm` returns what was picked and makes nothing.
  expect(namesOf(await picker.confirm())).toEqual(['海边', '外婆家'])
  expect(await dbTags.where({ name: '外婆家' }).find()).toMatchObject([{ calendarUuid: 7, tagType: ['voiceRecord'] }])
  picker.close()
})

test('where only what is offered can be picked, a search stays among that', async () => {
  // It contains “写” as well, but a fixed choice never searches the store.
  await DbTags.of({ uuid: 1, name: '写字', calendarUuid: 7 }).save()
  const picker = open({ offered: ['细节扩写', '格式优化'], isFixed: true })
  picker.text = '写'
  await clock.advance(300)
  await vi.waitFor(() => expect(namesOf(picker.displayed)).toEqual(['细节扩写']))
  picker.close()
})

test('a tag that can not be stored leaves the picker open with what was typed', async () => {
  const picker = open({ isSingle: true })
  picker.text = '外婆家'
  vi.spyOn(TagServices.prototype, 'addTag').mockRejectedValueOnce(new Error('disk full'))
  expect([await picker.confirm(), picker.text, notices.at(-1)?.title]).toEqual([undefined, '外婆家', '错误'])
  // Only the first `addTag` was set to fail. The second try succeeds because `newTag` has cleared
  // `isBusy` and the text was left alone.
  expect(namesOf(await picker.confirm())).toEqual(['外婆家'])
  picker.close()
})
