/*
 * Types into small controllers and checks what keepDraft leaves in the draft rows. Form hands it
 * live functions for name and title, so a plain assignment to either field is all it takes to type
 * or to rename. Another controller made under the same name shows what would be restored. Rows are
 * written later than the fields change, so a test polls or awaits a save before it compares them.
 */
import { shallowReactive } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { noRoom } from '#app/base/storage-error.ts'
import { DbKeyMap } from '#app/store/db-cache.ts'
import { dbDrafts, DbDraft } from '#app/store/db-drafts.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { setObserve } from '#app/store/row.ts'
import { BaseController, make } from '../controller.ts'
import { notices } from '../feedback/snackbar.ts'
import { keepDraft } from './keep-draft.ts'

// Hoisted code runs before the imports, so a module that asks for matchMedia while it loads
// already finds this one.
vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))
setObserve(shallowReactive)

class Form extends BaseController {
  title = ''
  name = 'task'
  draft!: DbDraft

  override onInit() {
    this.draft = keepDraft(this, () => this.name, () => this.title, (title) => (this.title = title))
  }
}

class Named extends Form {
  /**
   * Read in onInit, so the field has to be set before that runs.
   */
  override name = 'task 7'
}

/**
 * The values are JSON, hence the quotes within the quotes below.
 */
const kept = () => dbDrafts.where().values('value')

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
  setLoginUserId(1)
})

test('what one user left half-written is there for him again, and for nobody else', async () => {
  make(Form).title = '买奶粉'
  setLoginUserId(2)
  const other = make(Form)
  expect(other.title).toBe('')
  other.title = '交房租'
  setLoginUserId(1)
  // Nothing is awaited here: bringBack calls restore before its first pause, so the title is there
  // as soon as make returns.
  expect(make(Form).title).toBe('买奶粉')
  await vi.waitFor(async () => expect(await kept()).toEqual(['"买奶粉"', '"交房租"']))
})

test('a draft goes with what it becomes, and only what was written meanwhile stays', async () => {
  const form = make(Form)
  for (const title of ['买', '买奶', '买奶粉']) form.title = title
  const saved = DbKeyMap.of({ key: 'task' }).save({ drafts: [form.draft] })
  // Written while the save is still under way, so that save must not take these words with it.
  form.title = '买奶粉和米'
  await saved
  form.title = '和米'
  await form.draft.save()
  expect(await kept()).toEqual(['"和米"'])
  // The same as at the beginning, which keepDraft passes on as an empty value, and the row goes.
  form.title = ''
  await form.draft.save()
  expect(await kept()).toEqual([])
})

test('a draft that gets another name is found there, and so is what was left there', async () => {
  const form = make(Form)
  form.title = '买奶粉'
  form.name = 'task 7'
  expect([make(Form).title, make(Named).title]).toEqual(['', '买奶粉'])
  const other = make(Form)
  // This form has entered nothing, so it takes over what waits under the new name.
  other.name = 'task 7'
  expect(other.title).toBe('买奶粉')
  other.title = '买奶粉和米'
  await vi.waitFor(async () => expect(await kept()).toEqual(['"买奶粉和米"']))
})

test('whoever writes on a full phone is told once that his words aren’t kept', async () => {
  vi.spyOn(DbDraft.prototype, 'save').mockRejectedValue(noRoom('disk full'))
  const form = make(Form)
  form.title = '买'
  await vi.waitFor(() => expect(notices).toMatchObject([{ message: expect.stringContaining('存储空间满了') }]))
  const [told] = notices
  form.title = '买奶'
  await form.draft.save().catch(() => {})
  // Compared by identity: a second notice with the same words would be another object.
  expect(notices[0]).toBe(told)
})
