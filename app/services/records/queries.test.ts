import { expect, test } from 'vitest'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { saveAll } from '#app/store/row.ts'
import { buildNotesMenstruationsQuery, buildTaggedQuery } from './queries.ts'

const calendar = { uuid: 7 }
const life = DbTags.of({ name: '生活', uuid: 2301, tagType: [DbTagType.fixedTheme] })
const reading = DbTags.of({ name: '读书', tagType: [DbTagType.userTheme] })
const readingId = reading.generateNewCategoryUniqueId()

const note = (locationName: string, values: Partial<DbMenstruation>) =>
  DbMenstruation.of({ locationName, formName: 'voice_record', calendarUuid: 7, ...values })

test.each([
  ['a theme of the app, by its chip or its word', buildNotesMenstruationsQuery, life, [], ['life', 'life word']],
  ['a topic of the user', buildNotesMenstruationsQuery, reading, [], ['reading', 'reading word']],
  ['a topic narrowed down', buildNotesMenstruationsQuery, reading, ['全部', '读书'], ['reading word']],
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
