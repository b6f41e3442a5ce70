import { shallowReactive } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { DbKeyMap } from '#app/store/db-cache.ts'
import { dbDrafts, type DbDraft } from '#app/store/db-drafts.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { setObserve } from '#app/store/row.ts'
import { BaseController, make } from '../controller.ts'
import { keepDraft } from './keep-draft.ts'

vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))
setObserve(shallowReactive)

class Form extends BaseController {
  title = ''
  draft!: DbDraft

  override onInit() {
    this.draft = keepDraft(this, 'task', () => this.title, (title) => (this.title = title))
  }
}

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
  expect(make(Form).title).toBe('买奶粉')
  await vi.waitFor(async () => expect(await kept()).toEqual(['"买奶粉"', '"交房租"']))
})

test('a draft goes with what it becomes, and only what was written meanwhile stays', async () => {
  const form = make(Form)
  for (const title of ['买', '买奶', '买奶粉']) form.title = title
  const saved = DbKeyMap.of({ key: 'task' }).save({ drafts: [form.draft] })
  form.title = '买奶粉和米'
  await saved
  form.title = '和米'
  await form.draft.save()
  expect(await kept()).toEqual(['"和米"'])
  form.title = ''
  await form.draft.save()
  expect(await kept()).toEqual([])
})
