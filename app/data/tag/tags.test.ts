/*
 * Checks how tags are stored, found by search words and joined with the server's version, against
 * a local store opened before each test. The later tests share a path: a tag with the error "tag
 * exists" is saved, `syncError` calls a callback that plays the server, and the outcome is read
 * from the same tag object, not from a fresh query.
 */
import { beforeEach, expect, test } from 'vitest'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import '#app/data/words/pinyin.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { dbTags, DbTags } from './db-tags.ts'
import { dbTagsSave } from './save-tags.ts'
import { syncError } from './sync-error.ts'
import { DbTagType } from './tag-keys.ts'
import { TagTopic } from './tag-topic.ts'

/**
 * The remote id comes back as the `calendarId` of saved tags: 100 here, and 0 for the calendar
 * without one.
 */
const home = DbAppsCalendar.of({ uuid: 1, remoteId: 100 })
const baby = DbAppsCalendar.of({ uuid: 2 })

beforeEach(async () => {
  await openLocalStore()
})

test('a tag is found by its name, its readings and its types', async () => {
  await dbTagsSave(DbTags.of({ name: ' 生日 ', tagType: ['userTags'] }), home)
  // The words hold the name trimmed, though the stored name keeps its spaces.
  expect(DbTags.of({ name: ' 生日 ', tagType: ['userTags'] }).words).toEqual(['userTags', '生日', 'sr', 'sheng', 'ri'])
  await dbTagsSave(DbTags.of({ name: '𠮷ok' }), home)
  for (const word of ['sheng', 'userTags', '生日'])
    expect(await dbTags.where(({ words }) => words.has(word)).values('name')).toEqual([' 生日 '])
})

test('calendars have their own tags, also where their uuids are equal', async () => {
  for (const calendar of [home, baby]) await dbTagsSave(DbTags.of({ uuid: 2222222201, name: '日记' }), calendar)
  // Same calendar and uuid as a row already there, so that row is replaced: two rows remain, and
  // the other calendar's keeps its hot of 1.
  await dbTagsSave(DbTags.of({ uuid: 2222222201, name: '日记', hot: 9 }), home)
  expect(await dbTags.where().pick('calendarId', 'hot')).toEqual([
    { calendarId: 100, hot: 9 },
    { calendarId: 0, hot: 1 },
  ])
})

test('a page id made for a stored tag is there after a restart', async () => {
  const tag = DbTags.of({ name: '旅行', tagType: [DbTagType.userTheme] })
  await dbTagsSave(tag, home)
  const pageId = tag.getCategoryUniqueId({ prefix: false })
  expect(tag.getCategoryUniqueId()).toBe(`page_parent_id_index:${pageId}`)
  // `getCategoryUniqueId` starts the save without waiting for it, so the row has to be polled.
  await expect.poll(() => dbTags.where(({ words }) => words.has(`page_parent_id_index:${pageId}`)).count()).toBe(1)
})

test.each([
  ['unchanged', '', { hot: 7, isSync: true, uuid: 55, remoteId: 9 }],
  ['edited meanwhile', 'new', { hot: 7, isSync: false, uuid: 55, remoteId: 9, icon: 'new' }],
])('a tag that the server has already becomes the server\'s: %s', async (_, icon, expected) => {
  const tag = DbTags.of({ name: '散步', error: 'tag exists' })
  await dbTagsSave(tag, home)
  const record = DbMenstruation.of({ calendarUuid: 1 })
  record.addThemesForTag([tag])
  record.setPageParentTag(tag)
  await record.save()
  await syncError(tag, async () => {
    // `syncError` has read `updatedAt` before it calls this, so a save here counts as an edit made
    // during the request. The server's ids are adopted all the same, but the tag stays unsynced.
    if (icon) await Object.assign(tag, { icon }).save()
    const attribute = '{"page_parent_id_index":"77"}'
    return DbTags.of({ name: '散步', uuid: 55, remoteId: 9, hot: 7, updatedAt: '2020-01-01 00:00:00.000000', attribute })
  })
  expect(tag).toMatchObject({ ...expected, isError: false })
  // The record was filed under the tag's earlier page; `refilePage` has to leave 77 as its only
  // theme.
  expect([tag.getPageUuid(), record.themeUuids, record.getAttr('page_parent_id_index')]).toEqual(['77', ['77'], '77'])
})

test('a list that meets a label of the same name at the server stays a list, and the label a label', async () => {
  const list = DbTags.of({ name: '购物', tagType: ['task'], icon: '@🛒', error: 'tag exists' })
  await dbTagsSave(list, home)
  await syncError(list, async () =>
    DbTags.of({ name: '购物', uuid: 55, remoteId: 9, tagType: ['userTags'], updatedAt: '2099-01-01 00:00:00.000000' }),
  )
  // The server's type comes first because `addTagTypes` appends the phone's own. Adding "task" is
  // a new change, hence `isSync` is false.
  expect(list).toMatchObject({ uuid: 55, tagType: ['userTags', 'task'], icon: '@🛒', isSync: false })
  expect(list.updatedAt! > '2099').toBe(true)
})

test('a relation that meets a label of the same name at the server keeps its tab of birthday photos', async () => {
  const relation = DbTags.of({ name: '奶奶', tagType: ['birthdayRecord'], error: 'tag exists' })
  relation.setDisplayed()
  await dbTagsSave(relation, home)
  await syncError(relation, async () => DbTags.of({ name: '奶奶', uuid: 55, remoteId: 9, tagType: ['userTags'] }))
  expect([relation.tagType, relation.isDisplayed(), relation.isSync]).toEqual([['userTags', 'birthdayRecord'], true, false])
})

test('a topic that meets a label of the same name at the server stays that topic, with what is filed there', async () => {
  const trip = DbTags.of({ name: '旅行', tagType: ['userTheme'], error: 'tag exists' })
  trip.setAttrObj(Object.assign(new TagTopic(), { keywords: ['海边'], template: 'diary' }))
  // The server's tag brings no page id, so `adoptServerTag` puts this one back and the records
  // stay where they are.
  const pageId = trip.generateNewCategoryUniqueId()
  await dbTagsSave(trip, home)
  await syncError(trip, async () => DbTags.of({ name: '旅行', uuid: 55, remoteId: 9, tagType: ['voiceRecord'] }))
  expect(trip).toMatchObject({ uuid: 55, tagType: ['voiceRecord', 'userTheme'], isSync: false })
  expect([trip.getTopicKeyword(), trip.getPageUuid()]).toMatchObject([{ keywords: ['海边'], template: 'diary' }, pageId])
})
