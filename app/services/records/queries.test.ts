/*
 * Runs the query builders against a local store and compares which records come back. Each test
 * opens the store and saves records that belong in the answer next to others that mostly miss it
 * by a single trait, such as the calendar, the date or the topic. Where records are listed,
 * `locationName` serves as their label, so an expected result reads as a list of names. The
 * account book is checked by its sums instead.
 */
import { expect, test } from 'vitest'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { TagTopic, type ThemesTemplate } from '#app/data/tag/tag-topic.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { buildNotesMenstruationsQuery, buildPageAccoutingQuery, buildQuery, buildSpokenQuery, buildTaggedQuery } from './queries.ts'

const calendar = { uuid: 7 }
/**
 * A fixed theme is no page of the user's own, so `isTagged` also takes its name as a keyword.
 * Records are filed under its uuid as text, '2301'.
 */
const life = DbTags.of({ name: '生活', uuid: 2301, tagType: [DbTagType.fixedTheme] })
const reading = DbTags.of({ name: '读书', tagType: [DbTagType.userTheme] })
/**
 * Records are filed under this id and the builders get it from `reading`, so it has to be made
 * before any test runs.
 */
const readingId = reading.generateNewCategoryUniqueId()

const note = (locationName: string, values: Partial<DbMenstruation>) =>
  DbMenstruation.of({ locationName, formName: 'voice_record', calendarUuid: 7, ...values })

// Each row has a title, the builder, the tag, the names and the labels expected. For a user's
// topic, names narrow the notes down: 全部 is dropped, and 读书 leaves only the note that is both
// filed there and has the word. `buildTaggedQuery` joins the two with "or" instead, so the same
// topic and word find three notes.
test.each([
  ['a theme of the app, by its chip or its word', buildNotesMenstruationsQuery, life, [], ['life', 'life word']],
  ['a topic of the user', buildNotesMenstruationsQuery, reading, [], ['reading', 'reading word']],
  ['a topic narrowed down', buildNotesMenstruationsQuery, reading, ['全部', '读书'], ['reading word']],
  ['a tag of the user, by its word', buildNotesMenstruationsQuery, DbTags.of({ name: '读书', tagType: [DbTagType.userTags] }), [], ['reading word', 'word']],
  ['a topic and its word', buildTaggedQuery, reading, ['读书'], ['reading', 'reading word', 'word']],
  ['a word', buildTaggedQuery, undefined, ['读书'], ['reading word', 'word']],
  ['a topic under which nothing was filed', buildTaggedQuery, DbTags.of({ name: '新', tagType: ['userTags'] }), [], []],
])('%s', async (_, build, tag, names, expected) => {
  await openLocalStore()
  await saveAll([
    note('life', { themeUuids: ['2301'] }),
    note('life word', { keywords: ['生活'] }),
    note('reading', { themeUuids: [readingId] }),
    note('reading word', { themeUuids: [readingId], keywords: ['读书'] }),
    note('word', { keywords: ['读书'] }),
    note('elsewhere', { themeUuids: ['2301', readingId], keywords: ['生活', '读书'], calendarUuid: 8 }),
  ])
  expect(await build(tag, names, calendar).values('locationName')).toEqual(expected)
})

test('whole days are found in all the user’s calendars, by date, also under a topic that was renamed since', async () => {
  await openLocalStore()
  await openMirrors()
  // `buildSpokenQuery` goes by `recordType`, not by the form's name. The stored theme 看书 differs
  // from the topic's present name 读书, so only the id can match.
  const spoken = (locationName: string, time: string, values: Partial<DbMenstruation> = {}) =>
    note(locationName, { recordType: ['voice_record'], themeUuids: [readingId], theme: ['看书'], date: `2024-03-${time}`, ...values })
  // Calendar 9 gets no user index, so its record is not among the user's. The last moment is saved
  // first, which makes the expected order depend on the sorting by date.
  await saveAll([
    ...[7, 8].map((uuid) => DbAppsCalendar.of({ uuid })),
    ...[7, 8].map((calendarUuid) => DbCalendarUserIndex.of({ calendarUuid, userId: 0 })),
    spoken('last moment', '05 23:59:59.500000'),
    spoken('first moment', '04 00:00:00.000000', { calendarUuid: 8 }),
    spoken('the day after', '06 00:00:00.000000'),
    spoken('a calendar of others', '04 08:00:00.000000', { calendarUuid: 9 }),
    spoken('no topic', '04 08:00:00.000000', { themeUuids: [], theme: [] }),
  ])
  // The end is the last microsecond of 5 March: 23:59:59.500000 is still inside, and midnight of
  // the 6th is outside.
  const range = { startDate: '2024-03-04 00:00:00.000000', endDate: '2024-03-05 23:59:59.999999' }
  expect(await buildSpokenQuery([reading], range).values('locationName')).toEqual(['first moment', 'last moment'])
  expect(await buildSpokenQuery([], range).values('locationName')).toEqual(['first moment', 'no topic', 'last moment'])
})

test('an account book adds up whole days of its own topic and calendar', async () => {
  await openLocalStore()
  const book = DbTags.of({ name: '记账', uuid: 2222222203 })
  book.setDefaultTheme()
  const entry = (reservedNumberFields3: number | undefined, time: string, values: Partial<DbMenstruation> = {}) =>
    DbMenstruation.of({ formName: 'accounting_expense', calendarUuid: 7, date: `2024-02-${time}`, reservedNumberFields3, ...values })
  // The amounts show in the sum which entries were counted: 1, 20 and 300 belong to the book,
  // while each 5000 must stay out of it. The entry without an amount adds nothing.
  await saveAll([
    entry(1, '01 00:00:00.000000'),
    entry(20, '29 23:59:59.000000', { themeUuids: ['2222222203', readingId] }),
    entry(300, '10 08:00:00.000000', { formName: 'accounting_income' }),
    entry(undefined, '10 08:00:00.000000'),
    entry(5000, '10 08:00:00.000000', { themeUuids: [readingId] }),
    entry(5000, '10 08:00:00.000000', { calendarUuid: 8 }),
    entry(5000, '10 08:00:00.000000', { isDelete: true }),
    entry(5000, '10 08:00:00.000000', { formName: 'calendar_notes' }),
    entry(5000, '10 08:00:00.000000', { date: '2024-03-01 00:00:00.000000' }),
  ])
  const sumsOf = (topic: DbTags) =>
    buildPageAccoutingQuery(calendar, topic, { days: ['2024-02-01', '2024-02-29'] }).sumBy('reservedNumberFields3', 'formName')
  // 1 + 20 = 21. The built-in book takes entries filed nowhere as well as those under its own id,
  // even if they have another topic too.
  expect(Object.fromEntries(await sumsOf(book))).toEqual({ accounting_expense: 21, accounting_income: 300 })
  // 5000 + 20 = 5020: an ordinary topic takes only what is filed under it. No income is, so that
  // form has no key at all.
  expect(Object.fromEntries(await sumsOf(reading))).toEqual({ accounting_expense: 5020 })
})

test('the diary also holds the pages of topics that are deleted or show other things by now', async () => {
  await openLocalStore()
  await openMirrors()
  const topic = (name: string, template: ThemesTemplate, tagType: string[] = [DbTagType.userTheme]) => {
    // The length of the name serves as the uuid, which works only as long as the names differ in
    // length: here 2, 4, 5 and 6.
    const tag = DbTags.of({ name, calendarUuid: 7, uuid: name.length, tagType })
    tag.setAttrObj(Object.assign(new TagTopic(), { template }))
    tag.generateNewCategoryUniqueId()
    return tag
  }
  const diary = topic('日记', 'diary')
  diary.setDefaultTheme()
  // Only the first is still a user's topic with the diary template. The second has lost its type,
  // the third its template.
  const topics = [topic('旅行日记', 'diary'), topic('已删除日记', 'diary', []), topic('现在是照片集', 'gallery')]
  const page = ({ name, calendarUuid }: DbTags, pageId?: string) =>
    note(name, { formName: 'calendar_journal', calendarUuid, themeUuids: pageId ? [pageId] : [] })
  // The diary's own page is filed nowhere, the other three each under the id of their topic.
  await saveAll([diary, ...topics, page(diary), ...topics.map((topic) => page(topic, topic.getPageUuid()))])
  const titlesIn = (topic: DbTags) => buildQuery(topic, DbAppsCalendar.of({ uuid: 7 })).values('locationName')
  // 旅行日记 is missing because a living diary topic claims it. No such topic claims the other two, so
  // `isFiledOn` lets them show here.
  expect(await titlesIn(diary)).toEqual(['日记', '已删除日记', '现在是照片集'])
  expect(await titlesIn(topics[0]!)).toEqual(['旅行日记'])
})
