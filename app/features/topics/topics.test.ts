import { beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import '#app/shell/reactive-rows.ts'
import { eventBus } from '#app/base/events.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { EventSwitchCalendar } from '#app/data/app-events/event-switch-calendar.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { dbMenstruations, DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { dbTags } from '#app/data/tag/db-tags.ts'
import { getThemePages } from '#app/data/tag/notes-pages.ts'
import { make } from '#app/kit/controller.ts'
import { notices } from '#app/kit/feedback/snackbar.ts'
import { followMemberInUse } from '#app/services/calendars/calendar-in-use.ts'
import { hasLeft } from '#app/services/calendars/user-calendars.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { TopicCreateController } from './create/topic-create-controller.ts'
import { DiaryController } from './diary/diary-controller.ts'
import { monthsOf } from './diary/diary-months.ts'
import { previewOf } from './diary/entry-preview.ts'
import { DuskLeafNotesController } from './home/dusk-leaf-notes-controller.ts'
import { EditorTagController } from './keywords/editor-tag-controller.ts'
import { cardOf } from './templates/function-cards.ts'

vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))

let home: DbCalendarUserIndex
let baby: DbCalendarUserIndex

async function joinCalendar(uuid: number) {
  await DbAppsCalendar.of({ uuid, userId: 2, isCanDelete: uuid !== 1 }).save()
  const member = DbCalendarUserIndex.of({ uuid: uuid + 100, userId: 2, calendarUuid: uuid })
  await member.save()
  return member
}

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
  setLoginUserId(2)
  home = await joinCalendar(1)
  baby = await joinCalendar(7)
})

test('each calendar has topics of its own, with the colours that they were given', async () => {
  const stop = followMemberInUse()
  const notes = make(DuskLeafNotesController)
  const colorOf = (name: string) => notes.topics.find((topic) => topic.name === name)?.getColor()
  const turnTo = async (member: DbCalendarUserIndex) => {
    eventBus.fire(new EventSwitchCalendar(member))
    await vi.waitFor(() => expect(notes.topics.map(({ calendarUuid }) => calendarUuid)).toEqual(Array(5).fill(member.calendarUuid)))
  }
  await turnTo(home)
  const diary = notes.topics[1]!
  diary.setColor(0xff112233)
  await diary.save()
  await turnTo(baby)
  expect(colorOf('日记')).toBe(0xff66bb6a)
  await turnTo(home)
  expect([notes.topics[1], colorOf('日记')]).toEqual([diary, 0xff112233])
  notes.close()
  stop()
})

test('the tab goes home and stays open when the user is taken out of the calendar that it shows', async () => {
  const stop = followMemberInUse()
  eventBus.fire(new EventSwitchCalendar(baby))
  const notes = make(DuskLeafNotesController)
  await vi.waitFor(() => expect(notes.isReady).toBe(true))
  const closing = vi.fn()
  const stopWatching = watch(() => hasLeft(notes.calendar!), closing)
  await Object.assign(baby, { isDelete: true }).save()
  await vi.waitFor(() => expect(notes.topics[0]?.calendarUuid).toBe(home.calendarUuid))
  expect(closing).not.toHaveBeenCalled()
  for (const end of [stopWatching, stop, () => notes.close()]) end()
})

test('what is refused stays on the page; two presses save once; a template proposes a name that is free', async () => {
  const editor = make(TopicCreateController, { arguments: { current: home } })
  const refusal = async () => (await editor.onSave(), notices.at(-1)?.message)
  expect(await refusal()).toBe('请输入主题名称')
  editor.form.name = '日记'
  expect(await refusal()).toBe('主题已存在')
  editor.form.name = ' '
  editor.onCreateTopicForTemplate(cardOf('countDown'))
  expect(editor.form.name).toBe('倒计时2')
  await Promise.all([editor.onSave(), editor.onSave()])
  expect(await dbTags.where({ name: '倒计时2' }).count()).toBe(1)
  editor.close()
})

test('a keyword that is chosen already is no change, and only a save writes', async () => {
  const record = DbMenstruation.of({ calendarUuid: 1, keywords: ['风筝'] })
  await record.save()
  await DbMenstruation.of({ calendarUuid: 1, keywords: ['风筝', '江边'] }).save()
  const editor = make(EditorTagController, { arguments: { current: home, argv: record } })
  await vi.waitFor(() => expect(editor.suggested).toEqual(['江边']))
  editor.onToggleTag('江边')
  editor.onToggleTag('风筝')
  expect([editor.chosen, editor.suggested, record.keywords]).toEqual([['江边'], ['风筝'], ['风筝']])
  editor.add('江边')
  await editor.onSave()
  expect(record.keywords).toEqual(['江边'])
  editor.close()
})

test('pages of one day stand in the order in which they were begun, on whichever phone', async () => {
  const topic = await getThemePages(home.calendar).getPageTag()
  const page = { calendarUuid: 1, formName: 'calendar_journal', date: '2024-03-04 00:00:00.000000' }
  const begun = ['09', '08', '08'].map((hour, index) => ({ ...page, uuid: 9 - index, createdAt: `2024-03-04 ${hour}:00:00.000000` }))
  for (const values of begun) await DbMenstruation.of(values).save()
  const diary = make(DiaryController, { arguments: { current: home } }, topic)
  await vi.waitFor(() => expect(diary.entries).toHaveLength(3))
  const pages = await dbMenstruations.getMany(diary.entries.map(({ localId }) => localId))
  expect(pages.map((page) => page?.uuid)).toEqual([7, 8, 9])
  diary.close()
})

test('the diary goes back month by month, with a page for today and without entries that have no day', () => {
  const entries = [{ localId: 3, date: '2024-02-29 23:59:59.000000' }, { localId: 2, date: '2024-01-31 08:00:00.000000' }, { localId: 1 }]
  expect(monthsOf(entries, '2024-03-01')).toEqual([
    { month: '2024-03-01', cards: [{ day: '2024-03-01' }] },
    { month: '2024-02-01', cards: [{ localId: 3, day: '2024-02-29' }] },
    { month: '2024-01-01', cards: [{ localId: 2, day: '2024-01-31' }] },
  ])
  expect(monthsOf(entries, '2024-02-29')).toHaveLength(2)
  expect(monthsOf([], '2024-02-29')).toEqual([])
})

test.each([
  ['[{"insert":"早"},{"insert":"安","attributes":{"bold":true}},{"insert":{"image":"a%20b"}},{"insert":"\\n"}]', { text: '早安', picture: 'a%20b' }],
  ['[{"insert":"\\n"}]', { text: '', picture: undefined }],
  ['早安', { text: '' }],
])('an entry shows its words and its first picture, whatever it holds: %s', (diary, expected) => {
  const record = DbMenstruation.fromJson({ uuid: 1, calendar_uuid: 1, content: JSON.stringify({ DuskLeafDiaryOpenaiResult: { diary } }) })
  expect(previewOf(record)).toEqual(expected)
})
