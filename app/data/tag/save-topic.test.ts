/*
 * Checks what saveTopic does to tags, records and the page order when topics and tags are created,
 * renamed or edited. Each test works through the `save` helper, then looks at the objects it
 * already holds, which are expected to show the stored changes without being read again.
 */
import { beforeEach, expect, test } from 'vitest'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { saveAll } from '#app/store/row.ts'
import { BudgetSettings } from './budget-settings.ts'
import { dbTags, DbTags } from './db-tags.ts'
import { changeThemePages, getThemePages } from './notes-pages.ts'
import { saveTopic, type TopicChoice, type TopicType } from './save-topic.ts'

const place = { calendarUuid: 1, calendarId: 100, userId: 7 }
let home: DbAppsCalendar

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
  // Stored anew for each test, because renaming a topic also changes the page names kept in this
  // calendar's attributes.
  home = DbAppsCalendar.of({ uuid: 1, remoteId: 100 })
  await home.save()
})

/**
 * With a tag it edits that one, without it makes a new one. Only the fields in `choice` are handed
 * on, and undefined means that saveTopic refused.
 */
async function save(choice: Partial<TopicChoice>, tag?: DbTags, type: TopicType = 'userTheme') {
  const localId = await saveTopic({ ...place, type, localId: tag?.localId, choice })
  return localId ? dbTags.get(localId) : undefined
}

test('a topic with a new name keeps its place, hidden or not, and all that is filed there', async () => {
  const trip = (await save({ name: '旅行', emoji: '🚗', color: 0xff7eb6ff, keywords: ['海边'], template: 'countDown' }))!
  await save({ name: '读书', template: 'tags' })
  const pageId = trip.getPageUuid()!
  // The record and the event are filed on the trip's page before the rename, so both must follow
  // it.
  const [record, event] = [DbMenstruation.of({ calendarUuid: 1 }), DbCalendarEvent.of({ calendarUuid: 1, themeUuids: [pageId] })]
  record.addThemesForTag([trip])
  // A word that records carry already has a page of its own, too.
  const label = DbTags.of({ ...place, name: '远行', tagType: ['voiceRecord'] })
  const labelPage = label.generateNewCategoryUniqueId()
  // This record is already on the page of the tag whose name the topic is about to take.
  const labelled = DbMenstruation.of({ calendarUuid: 1, themeUuids: [labelPage] })
  changeThemePages(home, (pages) => pages.toggleHidden('旅行'))
  await saveAll([home, record, event, label, labelled])

  // The existing tag of that name becomes the topic, rather than a second one being made.
  expect(await save({ name: '远行' }, trip)).toBe(label)
  expect(label).toMatchObject({ tagType: ['voiceRecord', 'userTheme'], isDelete: false })
  // The old tag gives up its page and its topic type, so it no longer shows up as a page.
  expect([trip.getPageUuid(), trip.isUserTheme()]).toEqual([undefined, false])
  for (const filed of [record, event, labelled]) expect(filed.themeUuids).toEqual([label.getPageUuid()])
  expect([label.getEmoji(), label.getColor(), label.getTopicKeyword()]).toEqual(['🚗', 0xff7eb6ff, trip.getTopicKeyword()])
  const pages = getThemePages(home)
  // The first five names are the built-in pages. 远行 stands where 旅行 stood, before 读书, and is still
  // hidden.
  expect([pages.userPages.slice(5), pages.hideUserPages]).toEqual([['远行', '读书'], ['远行']])
})

test('an account book that gets its earlier name back keeps the budget that it has by now', async () => {
  let book = (await save({ name: '旅行账本', template: 'accounting' }))!
  // The first round sets 3000 and renames away; the second sets 5000 and renames back to a name
  // whose earlier tag had 3000.
  for (const [totalBudget, name] of [[3000, '远行账本'], [5000, '旅行账本']] as const) {
    book.setAttrObj(Object.assign(new BudgetSettings(), { totalBudget }))
    await book.save()
    // A rename may answer with another tag, so the next round must go on with the returned one.
    book = (await save({ name }, book))!
  }
  expect(book.findAttr(BudgetSettings)!.totalBudget).toBe(5000)
})

test('a tag with a new name keeps the notes that carry its old one as a word', async () => {
  const trip = (await save({ name: '旅行' }, undefined, 'userTags'))!
  // Both records carry the old name as a keyword and lie on page 5; they differ only in their
  // form.
  const carrying = (formName: string) => DbMenstruation.of({ calendarUuid: 1, formName, keywords: ['旅行'], themeUuids: ['5'] })
  const [note, expense] = [carrying('voice_record'), carrying('accounting_expense')]
  await saveAll([note, expense])
  const renamed = await save({ name: '远行' }, trip, 'userTags')
  // The voice note gains the tag's page after the one it had, while the expense stays on page 5
  // alone.
  expect([note, expense].map(({ themeUuids }) => themeUuids)).toEqual([['5', renamed!.getPageUuid()], ['5']])
})

test('a new topic that is called like a hashtag has the notes that carry it', async () => {
  const note = DbMenstruation.of({ calendarUuid: 1, formName: 'voice_record', keywords: ['旅行'] })
  await note.save()
  const trip = await save({ name: '旅行', template: 'tags' })
  // The note had the hashtag but no page; creating the topic files it there.
  expect(note.themeUuids).toEqual([trip!.getPageUuid()])
})

test('two topics never have one name; a deleted one leaves its name free, and its records alone', async () => {
  const trip = (await save({ name: '旅行', template: 'diary' }))!
  const book = (await save({ name: '读书', template: 'tags' }))!
  // A taken name is refused for a new topic and, in the next line, for a rename.
  expect(await save({ name: '旅行', template: 'tags' })).toBeUndefined()
  expect(await save({ name: '旅行' }, book)).toBeUndefined()
  await Object.assign(trip, { isDelete: true }).save()
  const renamed = (await save({ name: '旅行' }, book))!
  // The deleted topic isn't revived: the renamed book keeps its own template and has a different
  // page, so the old records don't turn up in it.
  expect(renamed).not.toBe(trip)
  expect(renamed.getTopicKeyword().template).toBe('tags')
  expect(renamed.getPageUuid()).not.toBe(trip.getPageUuid())
})

test('what was left alone in an edit stays as others made it meanwhile', async () => {
  const trip = (await save({ name: '旅行', emoji: '🚗', keywords: ['海边'], template: 'countDown' }))!
  // This colour is set outside saveTopic, like a change that came from elsewhere.
  trip.setColor(0xffffd766)
  await trip.save()
  // The choice holds only the emoji, so colour, keywords and template must come through untouched.
  await save({ emoji: '🌈' }, trip)
  expect([trip.getEmoji(), trip.getColor(), trip.getTopicKeyword()]).toMatchObject(['🌈', 0xffffd766, { keywords: ['海边'], template: 'countDown' }])
})
