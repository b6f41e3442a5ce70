/*
 * Covers a calendar's pages from their first creation to hiding, merging and the server's themes.
 * The tests use one local store, opened anew before each, and compare tag objects by identity in
 * places, because a stored row and its mirror entry are expected to be the same object.
 */
import { beforeEach, expect, test } from 'vitest'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { addTag, checkDuplicateTags } from './add-tag.ts'
import { dbTags, DbTags } from './db-tags.ts'
import { syncDbFixedAllTags } from './fixed-tags.ts'
import { getThemePages } from './notes-pages.ts'
import { dbTagsSave } from './save-tags.ts'
import { TagTopic } from './tag-topic.ts'

const home = DbAppsCalendar.of({ uuid: 1, remoteId: 100 })
const baby = DbAppsCalendar.of({ uuid: 2 })
const place = { calendarUuid: 1, calendarId: 100, userId: 7 }

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
})

const namesOf = (tags: readonly DbTags[]) => tags.map(({ name }) => name)

test('each calendar starts with five pages, which are the same on all phones', async () => {
  const pages = getThemePages(home)
  // Both calls find the pages missing before either has stored them. putMissingPages counts again
  // inside its transaction, so the second adds none.
  const [first, again] = await Promise.all([pages.getPages(), pages.getPages()])
  expect(namesOf(first)).toEqual(['数图', '日记', '照片', '记账', '倒计时'])
  expect(again).toEqual(first)
  const diary = await getThemePages(baby).getPageTag()
  // The page is stored without a time of change, so edits from other phones win over it.
  expect(diary).toMatchObject({ uuid: 2222222201, calendarUuid: 2, updatedAt: undefined, isSync: false })
  expect([diary.getPageUuid(), diary.getEmoji(), diary.getTopicKeyword().template]).toEqual(['2222222201', '61151', 'diary'])
  // Five pages for the first calendar and one diary for the second, although the two diaries share
  // a uuid.
  expect(await dbTags.where().count()).toBe(6)
})

test('the account book has the page that entries name, also where a task list had its name before', async () => {
  const list = await addTag({ ...place, name: '记账', types: ['task'] })
  // The name is taken, so no page is made; getPageTags marks the task list as built in and saves
  // that same object.
  expect(await getThemePages(home).getPages()).toContain(list)
  expect(list.getPageUuid()).toBe('2222222203')
})

test('the user arranges and hides pages; records are filed under topics and fixed themes', async () => {
  const pages = getThemePages(home)
  await dbTagsSave(DbTags.of({ name: '旅行', tagType: ['fixed'] }), home)
  await dbTagsSave(DbTags.of({ name: '运动', tagType: ['fixed'] }), home)
  // 读书 has no tag yet, and getPages makes one although the page is hidden.
  Object.assign(pages, { userPages: ['旅行', '日记', '读书'], hideUserPages: ['日记', '读书'] })
  expect(namesOf(await pages.getPages())).toEqual(['旅行'])
  expect(namesOf(await pages.getPages({ includeHidden: true }))).toEqual(['旅行', '日记', '读书'])
  // 日记 is built in and 读书 hidden, so neither is filed under; 旅行 is a page and a fixed theme but
  // counts once.
  expect(namesOf(await pages.getAllTheme())).toEqual(['旅行', '运动'])
  // removePage ignores the built-in 日记, while 读书 leaves both lists.
  for (const name of ['日记', '读书']) pages.removePage(name)
  expect(pages.toJson()).toEqual({ userPages: ['旅行', '日记'], hideUserPages: ['日记'] })
})

test('tags of one name become one, and the others are deleted on all devices', async () => {
  // The index becomes `hot`, 0 to 2, which tells the three tags apart after the merge.
  const cans = ['a', 'b', 'c'].map((type, hot) => DbTags.of({ name: '奶粉', hot, tagType: [type] }))
  cans[0]!.setAttrObj(Object.assign(new TagTopic(), { template: 'diary' }))
  for (const can of cans) {
    can.generateNewCategoryUniqueId()
    // Saved one after another, so the last is the newest and the one that the merge keeps.
    await dbTagsSave(can, home)
  }
  // The same name in another calendar must survive the merge.
  await dbTagsSave(DbTags.of({ name: '奶粉' }), baby)
  const record = DbMenstruation.of({ calendarUuid: 1 })
  record.addThemesForTag(cans.slice(0, 1))
  await record.save()
  await checkDuplicateTags()
  // The record was filed on the first tag's page and follows it to the kept tag.
  expect(record.getAllThemes()).toEqual([cans[2]])
  expect(cans[2]!.getTopicKeyword().template).toBe('diary')
  expect(await dbTags.where({ isDelete: true, isSync: false }).values('hot')).toEqual([0, 1])
  const tag = await addTag({ ...place, name: '奶粉', types: ['task'] })
  // Types are gathered from newest to oldest, hence c, b, a, and then the one asked for.
  expect(tag).toMatchObject({ hot: 2, tagType: ['c', 'b', 'a', 'task'] })
  expect(await addTag({ ...place, name: '奶粉', types: ['task'] })).toBe(tag)
  expect(await dbTags.where({ isDelete: false }).count()).toBe(2)
})

test('themes from the server leave the user\'s own colour, page and deletions', async () => {
  const travel = DbTags.of({ name: '旅行', tagType: ['userTheme'] })
  travel.setColor(0xff112233)
  const pageId = travel.generateNewCategoryUniqueId()
  await dbTagsSave(travel, home)
  await dbTagsSave(DbTags.of({ uuid: 12, name: '宠物', isDelete: true }), home)
  // The uuids are 11, 12 and 13, so 宠物 meets the deleted tag with uuid 12 and isn't brought back.
  // The zero calendar and user are replaced by those of `place`.
  const tags = ['旅行', '宠物', '梦想'].map((name, i) => ({ uuid: 11 + i, name, calendar_uuid: 0, user_id: 0, tag_type: ['fixed'] }))
  // The second round must change nothing: by then 梦想 is known by its name.
  for (let time = 0; time < 2; time++) await syncDbFixedAllTags({ ...place, tags })
  expect([travel.getPageUuid(), travel.getColor(), travel.tagType]).toEqual([pageId, 0xff112233, ['userTheme', 'fixed']])
  // A tag new from the server needs no upload and is stored as synced; the user's 旅行 keeps its own
  // unsynced state.
  expect(await dbTags.where({ isDelete: false }).pick('name', 'isSync')).toEqual([
    { name: '旅行', isSync: false },
    { name: '梦想', isSync: true },
  ])
})
