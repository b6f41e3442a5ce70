/*
 * Runs the topic controllers without their views, on the local store. Before each test user 2 is
 * logged in and has two calendars, home with uuid 1 and baby with uuid 7. Controllers are made
 * with one of these as their current calendar and closed at the end. The confirm dialog and the
 * opening of a diary page are replaced, so that deleting goes on by itself and the arguments for
 * the diary can be looked at.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import '#app/shell/reactive-rows.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { dbMenstruations, DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { tagsOfType } from '#app/data/tag/calendar-tags.ts'
import { dbTags, DbTags } from '#app/data/tag/db-tags.ts'
import { changeThemePages, getThemePages } from '#app/data/tag/notes-pages.ts'
import type { ThemesTemplate } from '#app/data/tag/tag-topic.ts'
import { showDiary } from '#app/features/diary/index.ts'
import { setCalendarSource } from '#app/kit/calendar-source.ts'
import { make } from '#app/kit/controller.ts'
import { notices } from '#app/kit/feedback/snackbar.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { TopicCreateController, type TopicEditing } from './create/topic-create-controller.ts'
import { DiaryController } from './diary/diary-controller.ts'
import { monthsOf } from './diary/diary-months.ts'
import { previewOf } from './diary/entry-preview.ts'
import { DuskLeafNotesController } from './home/dusk-leaf-notes-controller.ts'
import { EditorTagController } from './keywords/editor-tag-controller.ts'
import { TopicListController } from './list/topic-list-controller.ts'
import { cardOf } from './templates/function-cards.ts'

// Hoisted above the imports, so that the stub is there before the modules load.
vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))
// A spy in place of the page: the last test of DiaryController reads from it which record was
// opened.
vi.mock('#app/features/diary/index.ts', () => ({ showDiary: vi.fn() }))
// Has no askForText, so onAddTag can't be tested with this mock; the keyword test calls add
// instead.
vi.mock('#app/kit/dialog/dialog.ts', () => ({ confirm: async () => true }))

let home: DbCalendarUserIndex
let baby: DbCalendarUserIndex

/**
 * Stores a calendar and the user's membership in it. The member's uuid is 100 higher, 101 and 107
 * here, so that the two can't be mixed up.
 */
async function joinCalendar(uuid: number) {
  await DbAppsCalendar.of({ uuid, userId: 2, isCanDelete: uuid !== 1 }).save()
  const member = DbCalendarUserIndex.of({ uuid: uuid + 100, userId: 2, calendarUuid: uuid })
  await member.save()
  return member
}

// Store and mirrors are opened before joinCalendar saves its first rows.
beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
  setLoginUserId(2)
  home = await joinCalendar(1)
  baby = await joinCalendar(7)
})

test('each calendar has topics of its own, with the colours that they were given', async () => {
  const open = async (current: DbCalendarUserIndex, argv?: ThemesTemplate) => {
    const notes = make(DuskLeafNotesController, { arguments: { current, argv } })
    // The topics are empty until onInit has finished, so five of the right calendar also show that
    // it is ready.
    await vi.waitFor(() => expect(notes.topics.map(({ calendarUuid }) => calendarUuid)).toEqual(Array(5).fill(current.calendarUuid)))
    notes.close()
    return notes
  }
  const diary = (await open(home)).topics[1]!
  diary.setColor(0xff112233)
  await diary.save()
  // Both homes are opened anew after the save: baby's diary has kept its colour, and only home's
  // has the new one.
  const colours = [await open(baby), await open(home)].map(({ topics }) => topics.find(({ name }) => name === '日记')!.getColor())
  expect(colours).toEqual([0xff66bb6a, 0xff112233])
  changeThemePages(baby.calendar, (pages) => pages.toggleHidden('日记'))
  // The diary is hidden in baby, but being asked for it is listed all the same, at its old index
  // 1, and the home jumps there.
  expect((await open(baby, 'diary')).pages.page).toBe(1)
})

test('what is refused stays on the page; two presses save once; a template proposes a name that is free', async () => {
  const editor = make(TopicCreateController, { arguments: { current: home } })
  const refusal = async () => (await editor.onSave(), notices.at(-1)?.message)
  expect(await refusal()).toBe('请输入主题名称')
  editor.form.name = '日记'
  expect(await refusal()).toBe('主题已存在')
  // A blank counts as no name, so the template may propose its title.
  editor.form.name = ' '
  editor.onCreateTopicForTemplate(cardOf('countDown'))
  // The calendar has a 倒计时 already, and the count begins at 2.
  expect(editor.form.name).toBe('倒计时2')
  // Both calls start before either has stored anything; the second finds isSaving set and returns.
  await Promise.all([editor.onSave(), editor.onSave()])
  expect(await dbTags.where({ name: '倒计时2' }).count()).toBe(1)
  editor.close()
})

test('a keyword that is added to a topic while somebody else gives it another name and other keywords comes to that one', async () => {
  setCalendarSource({ getMainCurrent: () => home, getnUserIndex: () => home })
  const edit = (argv?: TopicEditing) => make(TopicCreateController, { arguments: { current: home, argv } })
  const made = edit()
  Object.assign(made.form, { name: '旅行', keywords: ['海边'], template: 'tags' })
  await made.onSave()
  const tag = (await dbTags.where({ name: '旅行' }).first())!
  // Both are opened before either saves, so both start from 旅行 with 海边.
  const [mine, theirs] = [edit({ tag }), edit({ tag })]
  mine.form.keywords = ['海边', '机票']
  Object.assign(theirs.form, { name: '远行', keywords: ['酒店'] })
  await theirs.onSave()
  await mine.onSave()
  const topics = tagsOfType(1, 'userTheme').map((topic) => [topic.name, topic.getTopicKeyword().keywords])
  // Theirs took 海边 off and added 酒店, mine added 机票: the merge keeps both additions and the
  // removal. Mine left the name alone, so 远行 stands, and there is still one topic.
  expect(topics).toEqual([['远行', ['机票', '酒店']]])
  for (const editor of [made, mine, theirs]) editor.close()
})

test('of two topics with one page, as two people make them who rename one apart, each is edited and deleted for itself', async () => {
  setCalendarSource({ getMainCurrent: () => home, getnUserIndex: () => home })
  // The shared attribute gives both rows the same page, 77.
  const topic = { calendarUuid: 1, tagType: ['userTheme'], attribute: '{"page_parent_id_index":"77"}' }
  const [trip, journey] = ['旅游', '出行'].map((name) => DbTags.of({ ...topic, name })) as [DbTags, DbTags]
  for (const tag of [trip, journey]) await tag.save()
  const editor = make(TopicCreateController, { arguments: { current: home, argv: { tag: journey } } })
  // The template is set too, since findRefusal turns away a topic without one.
  Object.assign(editor.form, { emoji: '🌊', template: 'tags' })
  await editor.onSave()
  expect([trip.getEmoji(), journey.getEmoji()]).toEqual([undefined, '🌊'])
  const list = make(TopicListController, { arguments: { current: home } })
  await list.onDelete(trip)
  // Deleting 旅游 takes its page id away because 出行 has the same one, so a record on page 77 now
  // leads to 出行.
  expect(DbMenstruation.of({ calendarUuid: 1, themeUuids: ['77'] }).getFirstTheme()).toBe(journey)
  for (const page of [editor, list]) page.close()
})

test('a keyword that is chosen already is no change; only a save writes, and takes away nothing that others add meanwhile', async () => {
  const record = DbMenstruation.of({ calendarUuid: 1, keywords: ['风筝'] })
  await record.save()
  // A related record: its 江边 gets suggested, while 风筝 is left out as chosen already.
  await DbMenstruation.of({ calendarUuid: 1, keywords: ['风筝', '江边'] }).save()
  const editor = make(EditorTagController, { arguments: { current: home, argv: record } })
  await vi.waitFor(() => expect(editor.suggested).toEqual(['江边']))
  editor.onToggleTag('江边')
  editor.onToggleTag('风筝')
  // The two names have changed places, but the record is still as it was.
  expect([editor.chosen, editor.suggested, record.keywords]).toEqual([['江边'], ['风筝'], ['风筝']])
  // Does nothing, as 江边 is chosen; a plain toggle would take it off again.
  editor.add('江边')
  // Stands for somebody else's change between opening and saving.
  record.keywords = ['风筝', '外婆']
  await editor.onSave()
  // 风筝 was taken off here, 外婆 added there. Sorted, because the order of the merge isn't tested.
  expect([...record.keywords].sort()).toEqual(['外婆', '江边'])
  editor.close()
})

test('pages of one day stand in the order in which they were begun, on whichever phone, and each card opens its own', async () => {
  const topic = await getThemePages(home.calendar).getPageTag()
  const page = { calendarUuid: 1, formName: 'calendar_journal', date: '2024-03-04 00:00:00.000000' }
  // Gives uuid 9 at nine o'clock and 8 and 7 both at eight. The earlier time goes first and the
  // smaller uuid decides a tie, hence 7, 8, 9.
  const begun = ['09', '08', '08'].map((hour, index) => ({ ...page, uuid: 9 - index, createdAt: `2024-03-04 ${hour}:00:00.000000` }))
  for (const values of begun) await DbMenstruation.of(values).save()
  const diary = make(DiaryController, { arguments: { current: home } }, topic)
  await vi.waitFor(() => expect(diary.entries).toHaveLength(3))
  const pages = await dbMenstruations.getMany(diary.entries.map(({ localId }) => localId))
  expect(pages.map((page) => page?.uuid)).toEqual([7, 8, 9])
  // The last month is the oldest, the one of 2024-03-04; today's empty page stands in front of it.
  // Its second card is the entry with uuid 8.
  await diary.open(diary.months.at(-1)!.cards[1]!)
  expect(vi.mocked(showDiary).mock.lastCall![1]!.record).toBe(pages[1])
  diary.close()
})

test('the diary goes back month by month, with a page for today and without entries that have no day', () => {
  // The entry with localId 1 has no date and must not turn up in any month.
  const entries = [{ localId: 3, date: '2024-02-29 23:59:59.000000' }, { localId: 2, date: '2024-01-31 08:00:00.000000' }, { localId: 1 }]
  // Nothing is written on 2024-03-01, so a card without a localId opens March.
  expect(monthsOf(entries, '2024-03-01')).toEqual([
    { month: '2024-03-01', cards: [{ day: '2024-03-01' }] },
    { month: '2024-02-01', cards: [{ localId: 3, day: '2024-02-29' }] },
    { month: '2024-01-01', cards: [{ localId: 2, day: '2024-01-31' }] },
  ])
  // That day has an entry, so no card for today is added and only February and January are left.
  expect(monthsOf(entries, '2024-02-29')).toHaveLength(2)
  // A diary without entries gets no page for today either.
  expect(monthsOf([], '2024-02-29')).toEqual([])
})

// The last case isn't JSON, so reading fails and previewOf answers with empty text alone. In the
// first, the pieces are joined, the line break at the end is trimmed and the picture's address
// stays as it is stored.
test.each([
  ['[{"insert":"早"},{"insert":"安","attributes":{"bold":true}},{"insert":{"image":"a%20b"}},{"insert":"\\n"}]', { text: '早安', picture: 'a%20b' }],
  ['[{"insert":"\\n"}]', { text: '', picture: undefined }],
  ['早安', { text: '' }],
])('an entry shows its words and its first picture, whatever it holds: %s', (diary, expected) => {
  // The diary is a JSON text inside the JSON of the content, so it is parsed separately.
  const record = DbMenstruation.fromJson({ uuid: 1, calendar_uuid: 1, content: JSON.stringify({ DuskLeafDiaryOpenaiResult: { diary } }) })
  expect(previewOf(record)).toEqual(expected)
})
