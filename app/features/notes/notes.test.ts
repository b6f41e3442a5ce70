/*
 * Runs the list of memos and the real editor on a local store, while navigation, file chooser,
 * progress display, upload and `followEntry` are replaced. A test sets `write` to what happens on
 * the page and calls the list's controller. The replaced `toNamed` then makes the editor, runs
 * `write`, leaves through `back` and answers with what the page handed over.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { writeJson } from '#app/base/json.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import type { Operation } from '#app/data/document/document.ts'
import { DbCalendarEvent, dbCalendarEvents } from '#app/data/events/db-calendar-event.ts'
import { dbFileInfos } from '#app/data/file/db-file-info.ts'
import { make, type BaseController, type RouteEntry } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { setObserve } from '#app/store/row.ts'
import { TextEditorController } from './editor/text-editor-controller.ts'
import { NotesController } from './notes-controller.ts'
import { nameOf } from './written-in.ts'

/** What the user does in the editor before he leaves it. */
let write: (page: TextEditorController) => unknown

vi.mock('#app/kit/navigation/routes.ts', () => ({
  async toNamed(_: string, { argv, prevController }: { argv: unknown; prevController: BaseController }) {
    // The page's route entry resolves this promise on closing, which turns the page's answer into
    // that of `toNamed`.
    const { promise: written, resolve: close } = Promise.withResolvers()
    const routeEntry = { close } as unknown as RouteEntry
    const page = make(TextEditorController, { arguments: prevController.copyArgument({ argv }), routeEntry, ready: Promise.resolve() })
    // Awaited before the page is left, so whatever `write` changes in the store happens while the
    // editor is open.
    await write(page)
    await page.back()
    return written
  },
}))

/**
 * Vitest lifts `vi.mock` above the other code, so what its factories use has to be hoisted as
 * well.
 */
const chooseFiles = vi.hoisted(() => vi.fn())
vi.mock('#app/platform/file-chooser.ts', () => ({ chooseFiles }))
vi.mock('#app/kit/feedback/progress.ts', () => ({ atWork: (work: () => unknown) => work() }))
vi.mock('#app/link/files/upload-now.ts', () => ({ uploadNow: async () => false }))

const followEntry = vi.hoisted(() => vi.fn(async () => []))
// Replaces this one function and keeps the rest of the module.
vi.mock('#app/data/file/calendar-files.ts', async (original) => ({ ...(await original<object>()), followEntry }))

const textOf = (text: string): Operation[] => [{ insert: `${text}\n` }]
const stored = () => dbCalendarEvents.where({ isDelete: false }).find()
let notes: NotesController

beforeEach(async () => {
  // Makes rows reactive. The editor watches the note's remark and title and would otherwise miss
  // what others save.
  setObserve(shallowReactive)
  vi.stubGlobal('location', new URL('http://here'))
  await openLocalStore()
  await openMirrors()
  await DbAppsCalendar.of({ uuid: 7 }).save()
  await DbCalendarUserIndex.of({ calendarUuid: 7, userId: 0 }).save()
  notes = make(NotesController, { arguments: { current: DbCalendarUserIndex.of({ calendarUuid: 7 }) }, ready: Promise.resolve() })
  // Vitest runs the returned function after each test.
  return () => notes.close()
})

test('a memo that is only read shows what others write and isn’t written; one that is changed has the words of both', async () => {
  const note = DbCalendarEvent.of({ eventType: ['notes'], calendarUuid: 7, title: '清单', remark: writeJson(textOf('牛奶')) })
  await note.save()
  // Writes to the same row that the editor was given, as a change from elsewhere would.
  const others = (text: string, title: string) => Object.assign(note, { remark: writeJson(textOf(text)), title }).save()
  write = async ({ editor }) => {
    await others('牛奶\n鸡蛋', '买菜')
    // Nothing was typed here, so the page simply takes over the new words.
    expect(editor.text).toBe('牛奶\n鸡蛋')
  }
  await notes.openEditNotes(note)
  const { updatedAt } = note
  write = () => {}
  await notes.openEditNotes(note)
  // An unchanged `updatedAt` shows that the second visit saved nothing.
  expect(note).toMatchObject({ title: '买菜', updatedAt })

  write = async (page) => {
    // The words go in at the front while the others add lines at the end, so both edits can be
    // told apart in the result.
    page.editor.replace({ start: 0, end: 0 }, [{ insert: '两盒' }])
    await others('牛奶\n鸡蛋\n面包', '周六买菜')
  }
  // `store` awaits `followEntry` between reading the note and writing it, so this change falls
  // right into that gap. It must survive the join.
  followEntry.mockImplementationOnce(async () => {
    await others('牛奶\n鸡蛋\n面包\n草莓', '周日买菜')
    return []
  })
  await notes.openEditNotes(note)
  expect(note).toMatchObject({ title: '周日买菜', remark: writeJson(textOf('两盒牛奶\n鸡蛋\n面包\n草莓')) })
})

test('what could not be stored is there again, and a page without a word makes no memo', async () => {
  write = (page) => {
    page.title = '外婆的电话'
    page.editor.insert([{ insert: '晚上打' }])
    // Only the next save fails. `store` then returns early and leaves the drafts alone.
    vi.spyOn(DbCalendarEvent.prototype, 'prepareSave').mockRejectedValueOnce(new Error('disk full'))
  }
  await notes.onNewNotes()
  expect(await stored()).toEqual([])
  // The page begins with the title and words from the draft. Leaving it this time stores them.
  write = (page) => expect([page.title, page.editor.text]).toEqual(['外婆的电话', '晚上打'])
  await notes.onNewNotes()
  // A blank and a line break are trimmed to an empty document, so the list below still has a
  // single memo.
  write = ({ editor }) => editor.insert([{ insert: ' \n' }])
  await notes.onNewNotes()
  expect(await stored()).toMatchObject([{ title: '外婆的电话', eventType: ['notes'], calendarUuid: 7 }])
})

test('chosen files stand in their order, each on a line of its own; one that is empty or was taken out again is gone; their memo is called by its first words', async () => {
  const chosen = ['病历.pdf', '药单.doc', '账单.xls'].map((name) => new File(['x'], name))
  // The empty file comes first, to show that it doesn't keep out the three behind it.
  chooseFiles.mockResolvedValue([new File([], '空白.pdf'), ...chosen])
  write = async (page) => {
    page.editor.insert([{ insert: '外婆' }])
    await page.insertAttach()
    // "外婆" takes 0 and 1, the first file and its break 2 and 3, the second 4 and 5. Cutting from 4
    // to 6 thus removes the second file with its line.
    page.editor.replace({ start: 4, end: 6 }, [])
  }
  await notes.onNewNotes()
  const [note] = await stored()
  const names = note!.remarkDelta.map(({ insert }) => (typeof insert === 'string' ? insert : JSON.parse(insert.nimbra_attach as string).file_name))
  // The last text has two breaks: the one behind the file and the one that ends the document.
  expect(names).toEqual(['外婆', '病历.pdf', '\n', '账单.xls', '\n\n'])
  // There is no title, and the embed counts as a line break, so the name ends after the first
  // words.
  expect(nameOf(note!)).toBe('外婆')
  // The file that was cut out is deleted although it had been added.
  expect(await dbFileInfos.where({ isDelete: false }).values('fileName')).toEqual(['病历.pdf', '账单.xls'])
})
