/*
 * Tests the controller of a record's page without a view: its editor, follow-up notes, drafts,
 * leaving and pinning. Records go through a real local store, while dialogs are mocked and closing
 * the page is a spy. A test writes a record, opens it, and may let a change arrive from elsewhere
 * while the editor is open. What counts is the record afterwards, the text left in the fields and
 * the notices shown to the user.
 */
import { shallowReactive } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbApps } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbMenstruations, DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'
import { tagNamed } from '#app/data/tag/calendar-tags.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { make, type RouteEntry } from '#app/kit/controller.ts'
import { showDialog } from '#app/kit/dialog/dialog.ts'
import { notices } from '#app/kit/feedback/snackbar.ts'
import { lifecycle } from '#app/platform/lifecycle.ts'
import { cacheNow, cacheSet } from '#app/store/db-cache.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { setObserve } from '#app/store/row.ts'
import { EventDetailController } from './event-detail-controller.ts'

// Dialogs answer undefined unless a test sets an answer.
vi.mock('#app/kit/dialog/dialog.ts', () => ({ showDialog: vi.fn(), confirm: vi.fn() }))
setObserve(shallowReactive)

const calendarUuid = 7
let page: EventDetailController
const closePage = vi.fn()

beforeEach(async () => {
  setClock(new ManualClock('2024-03-10T20:00'))
  await openLocalStore()
  await openMirrors()
  await DbAppsCalendar.of({ uuid: calendarUuid }).save()
  await DbApps.of({ id: 85, formName: 'voice_record' }).save()
  // Stored one after the other before any test, since `themeNamed` finds only tags that exist.
  for (const name of ['宝宝', '旅行']) await theme(name).save()
})
afterEach(() => {
  // Undoes the spies first, so a `save` made to fail in one test can't disturb the closing of the
  // page or the next test.
  vi.restoreAllMocks()
  page.close()
  // The list is shared by the whole module; emptying it in place keeps the reference that the code
  // under test writes to.
  notices.length = 0
  closePage.mockClear()
})

/**
 * Builds the tag without storing it; that is left to the caller.
 */
function theme(name: string) {
  const tag = DbTags.of({ name, calendarUuid, tagType: [DbTagType.userTheme] })
  tag.generateNewCategoryUniqueId()
  return tag
}

const themeNamed = (name: string) => tagNamed(calendarUuid, name)!

/**
 * Stores a record of this morning. Its keywords are the themes plus 早餐, a word that belongs to no
 * theme, so tests can see that changing themes leaves other keywords alone.
 */
async function write(context: Partial<VoiceRecordContext>, themes: string[] = []) {
  const record = DbMenstruation.of({ formName: 'voice_record', calendarUuid, date: '2024-03-10 08:00:00.000000' })
  record.setContext(VoiceRecordContext.of(context), { key: record.formKey })
  record.setThemesForTag(themes.map(themeNamed))
  record.keywords = [...themes, '早餐']
  await record.save()
  return record
}

/**
 * Closes the page opened before, if there is one, so opening the same record twice shows what
 * outlives a page. The route entry has just the parts given here, with `close` as the spy.
 */
function open(record: DbMenstruation) {
  page?.close()
  const routeEntry = { name: 'detail', props: {}, close: closePage } as unknown as RouteEntry
  page = make(EventDetailController, { arguments: { argv: record }, routeEntry })
  return page
}

/** As sync brings it from another phone. */
async function arrive(record: DbMenstruation, change: () => void) {
  // Changes the very object the open page holds, then rebuilds the stored context from it, as a
  // change inside `voiceRecordContext` alone would not reach the stored form.
  change()
  record.updateContext()
  await record.save({ isSync: false })
}

const told = () => notices.map(({ message }) => message)

// Two rounds. First the writer swaps 宝宝 for 旅行 while the text changes elsewhere: the new text
// stays, since he didn't touch it. Then both change the text: a line arrives above while he
// rewrites the line below, and the result has both.
test('an edit changes what the writer changed, and what others write meanwhile stands beside it', async () => {
  const record = await write({ say: '去海边' }, ['宝宝'])
  const { editor } = open(record)
  await editor.open()
  editor.toggleTheme(themeNamed('宝宝'))
  editor.toggleTheme(themeNamed('旅行'))
  await arrive(record, () => (record.voiceRecordContext.say = '去海边看日出'))
  await editor.onFinishContextEditing()
  expect(editor.isContextEditing).toBe(false)
  expect(record).toMatchObject({ say: '去海边看日出', theme: ['旅行'], keywords: ['早餐', '旅行'], isSync: false })

  await editor.open()
  editor.contextText = '去 #海边 看日落'
  await arrive(record, () => (record.voiceRecordContext.say = '六点起床\n去海边看日出'))
  // What arrives must not replace the text under the writer's hands.
  expect(editor.contextText).toBe('去 #海边 看日落')
  await editor.onFinishContextEditing()
  // The word after # becomes a keyword and an index word, added behind those already there.
  expect(record).toMatchObject({ say: '六点起床\n去 #海边 看日落', keywords: ['早餐', '旅行', '海边'], indexWords: ['海边'] })
})

// After cancelling, the editor must open with the stored text and theme. Finishing then without a
// change closes it and doesn't call `editorSave`, so the record isn't marked as changed for
// nothing.
test('an edit that is given up, or changes nothing, leaves no trace', async () => {
  const record = await write({ say: '去海边' }, ['宝宝'])
  const { editor } = open(record)
  const save = vi.spyOn(record, 'editorSave')
  await editor.open()
  editor.contextText = '去山里'
  editor.toggleTheme(themeNamed('宝宝'))
  editor.onCancelContextEditor()
  await editor.open()
  expect(editor).toMatchObject({ contextText: '去海边', selectedThemes: [themeNamed('宝宝')] })
  await editor.onFinishContextEditing()
  expect(editor.isContextEditing).toBe(false)
  expect(save).not.toHaveBeenCalled()
})

test('a photo without words can be given some, and lose them again; a text must not become empty', async () => {
  const photo = await write({ images: ['a.jpg'] })
  // The empty text is the second round: the photo alone is content enough, so its words may go
  // again.
  for (const words of ['第一次看雪', '']) {
    const { editor } = open(photo)
    await editor.open()
    editor.contextText = words
    await editor.onFinishContextEditing()
    expect([photo.say, editor.isContextEditing]).toEqual([words, false])
  }
  const { editor } = open(await write({ say: '去海边' }))
  await editor.open()
  // A blank counts as empty. Without a photo nothing would be left of the record, so the editor
  // stays open and says why.
  editor.contextText = ' '
  await editor.onFinishContextEditing()
  expect(editor.isContextEditing).toBe(true)
  expect(told()).toEqual(['内容不能为空'])
})

test('what could not be stored stays where it was written, and the user is told', async () => {
  const record = await write({ say: '去海边' })
  const { editor } = open(record)
  await editor.open()
  editor.contextText = '去山里'
  // Set on the prototype, so the edited record and the new note both fail to save.
  const save = vi.spyOn(DbMenstruation.prototype, 'save').mockRejectedValue(new Error('disk full'))
  await editor.onFinishContextEditing()
  expect(editor).toMatchObject({ isContextEditing: true, contextText: '去山里' })
  // The record in memory must also be back at its old text, or the page would show words that were
  // not stored.
  expect(record.say).toBe('去海边')
  expect(told()).toEqual(['保存失败，请重试'])

  page.commentText = '后来下雨了'
  await page.onCommentSubmit()
  expect(page.commentText).toBe('后来下雨了')
  save.mockRestore()
  // The same edit goes through without being typed again.
  await editor.onFinishContextEditing()
  expect(record.say).toBe('去山里')
})

// Covers both drafts of a page, the edit and the note. After reopening, the editor must be in the
// edit without a call of `open`, with text and theme as they were left.
test('what was being written when the app ended is there again, until it is stored or given up', async () => {
  const record = await write({ say: '去海边' })
  open(record)
  await page.editor.open()
  page.editor.contextText = '去海边捡'
  page.editor.toggleTheme(themeNamed('旅行'))
  page.commentText = '捡到三个'
  // Nothing was finished or cancelled before the app goes to the background, so what was written
  // exists as drafts alone.
  lifecycle.set('paused')
  lifecycle.set('resumed')
  open(record)
  expect(page.commentText).toBe('捡到三个')
  expect(page.editor).toMatchObject({ contextText: '去海边捡', selectedThemes: [themeNamed('旅行')] })
  await page.editor.onFinishContextEditing()
  page.onCommentCancel()
  open(record)
  // The edit was stored and the note given up; each way must clear its draft, or old text would
  // come back at the next visit.
  expect([page.commentText, page.editor.isContextEditing]).toEqual(['', false])
})

// The old form is one cache entry for all records, keyed by uuid, with an edit or a note under
// each.
test('what an earlier version of the app has kept for each record comes back', async () => {
  const [edited, noted] = [await write({ say: '去海边' }), await write({ say: '去山里' })]
  const edit = { say: '去海边捡', themes: ['旅行'] }
  await cacheSet('recordDrafts', { [edited.uuid]: { edit }, [noted.uuid]: { note: '捡到三个' } })
  expect(open(edited).editor.edit).toMatchObject(edit)
  // Opening the first record already removes the whole entry, yet the second record's note is
  // found below. So what is kept for the others has to be carried over at the same time, not just
  // that of the record opened.
  await vi.waitFor(() => expect(cacheNow('recordDrafts')).toBeUndefined())
  expect(open(noted).commentText).toBe('捡到三个')
})

// The dialog has three answers: true saves and leaves, false drops the edit and leaves, and
// undefined, a dialog closed without a choice, stays on the page with the record unchanged.
test.each([
  ['saves', true, '去山里', true],
  ['drops', false, '去海边', true],
  ['keeps', undefined, '去海边', false],
])('whoever goes back from an edit %s it', async (_, answer, say, leaves) => {
  const record = await write({ say: '去海边' })
  const { editor } = open(record)
  // Without an open edit no question is due. The mock would answer undefined here, which means
  // staying, so true shows that its answer played no part.
  expect(await page.mayLeave()).toBe(true)
  await editor.open()
  editor.contextText = '去山里'
  vi.mocked(showDialog).mockResolvedValueOnce(answer)
  expect(await page.mayLeave()).toBe(leaves)
  expect(record.say).toBe(say)
})

// The same deletion arrives twice. During the edit the page has to stay, or the writer would lose
// his words, and storing them sets `isDelete` back to false. The second time no edit is open, and
// the page closes.
test('a record that somebody else deletes closes its page, but never over an edit, which brings it back', async () => {
  const record = await write({ say: '去海边' })
  const { editor } = open(record)
  await editor.open()
  editor.contextText = '去山里'
  await arrive(record, () => (record.isDelete = true))
  expect(closePage).not.toHaveBeenCalled()
  await editor.onFinishContextEditing()
  expect(record).toMatchObject({ say: '去山里', isDelete: false })
  await arrive(record, () => (record.isDelete = true))
  expect(closePage).toHaveBeenCalled()
})

// Pinning from a follow-up note must mark the first record, not the note, while the note's page
// still shows itself as pinned.
test('notes are sent once, and the first record is pinned for its whole family', async () => {
  const root = await write({ say: '种番茄' })
  open(root)
  page.commentText = '发芽了 '
  // Two submits without waiting, like a double tap. One note must come of it, without the blank at
  // its end.
  for (const _ of [1, 2]) void page.onCommentSubmit()
  await vi.waitFor(() => expect(page.commentText).toBe(''))
  // Leaves out the first record, so the notes remain.
  const notes = await dbMenstruations.where(({ uuid }) => uuid.isNot(root.uuid)).find()
  expect(notes.map(({ say }) => say)).toEqual(['发芽了'])

  open(notes[0]!)
  // The pin is set once the notes are loaded, so the page knows the family the note belongs to.
  await vi.waitFor(() => expect(page.notes.isLoaded).toBe(true))
  await page.onSetTop()
  expect([root.isTop(), notes[0]!.isTop(), page.isTop]).toEqual([true, false, true])
})
