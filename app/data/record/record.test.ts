/*
 * Tests what synced records share: marking changes, joining what two writers saved, the wire form,
 * and attributes kept as JSON text. `Note` is a small record made for this, with one text column
 * and one JSON column. Before each test the clock is set to a fixed time and a second store,
 * `uploader`, is opened on the same local store, so that it can save its own copy of a row while
 * the page edits another.
 */
import { beforeEach, expect, test } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import type { JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import '#app/data/document/join-documents.ts'
import { defineCollection } from '#app/store/collection.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { Store } from '#app/store/store.ts'
import { AttributeMixin } from './attribute-mixin.ts'
import { SyncDbInterface, syncedColumns } from './sync-db-interface.ts'

class Note extends AttributeMixin(SyncDbInterface) {
  static readonly typeName = 'Note'
  text = ''
  attribute = '{}'

  /**
   * The mixin reaches its JSON text through this pair, which leads to the `attribute` column.
   */
  get attributeMixin() {
    return this.attribute
  }
  set attributeMixin(text) {
    this.attribute = text
  }
}

const notes = defineCollection({
  type: Note,
  columns: { ...syncedColumns, text: 'text', attribute: 'json' },
  unique: ['uuid'],
})

/**
 * It knows only `name`, so a test can see whether other keys in the stored JSON survive.
 */
class Theme {
  static readonly typeName = 'Theme'
  name = ''

  static fromJson(json: JsonMap) {
    return Object.assign(new Theme(), { name: json.name })
  }

  toJson() {
    return { name: this.name }
  }
}
registerType(Theme)

let clock: ManualClock
let uploader: Store

beforeEach(async () => {
  setClock((clock = new ManualClock('2024-03-05T08:09:10')))
  const { local } = await openLocalStore()
  uploader = new Store(local.connect(), 'sync')
  await uploader.open()
})

test('a save marks a change, a copy in step with the server stays as it is', async () => {
  const note = Note.of({ text: 'hi' })
  await note.save()
  expect(note).toMatchObject({ createdAt: note.updatedAt, isSync: false, updatedAt: '2024-03-05 08:09:10.000000' })
  expect(note.uuid).toBeGreaterThan(0)
  const { updatedAt } = note

  await clock.advance(1000)
  note.isSync = true
  await note.save({ isSync: false })
  expect(note).toMatchObject({ isSync: true, updatedAt })
  await note.save()
  // The save marks the row for upload, but nothing was edited, so `changedRules` gives it no later
  // time although a second has passed.
  expect(note).toMatchObject({ isSync: false, updatedAt })
  await clock.advance(1000)
  note.text = 'edited'
  await note.save()
  expect(note).toMatchObject({ isSync: false, updatedAt: '2024-03-05 08:09:12.000000' })
})

test.each(['page', 'uploader'])('an edit and the id from the server survive each other, %s first', async (first) => {
  const note = Note.of({ text: 'a' })
  await note.save()
  const [copy] = await uploader.getMany(notes, [note.localId])
  // The copy was read before the edit, so it still says "a" and takes itself to be in step with
  // the server.
  Object.assign(copy!, { remoteId: 77, isSync: true })

  note.text = 'b'
  const edit = () => note.save()
  const accept = () => uploader.save([copy!], { isSync: false })
  await Promise.all((first === 'page' ? [edit, accept] : [accept, edit]).map((save) => save()))
  expect(await notes.where().first()).toBe(note)
  // `keep` preserves the server's id when the page saves, and the guard on `updatedAt` preserves
  // the unsent mark against the copy's `isSync: true`.
  expect(note).toMatchObject({ text: 'b', remoteId: 77, isSync: false })

  await Note.of({ uuid: note.uuid, text: 'c' }).save()
  expect(note).toMatchObject({ text: 'c', remoteId: 77 })
})

test('words that the sync stores while the page writes others into the same document stay', async () => {
  const note = Note.of({ text: '[{"insert":"早饭\\n"}]' })
  await note.save()
  const [copy] = await uploader.getMany(notes, [note.localId])
  ;(copy as Note).text = '[{"insert":"早饭\\n外婆家\\n"}]'
  note.text = '[{"insert":"早饭\\n公园\\n"}]'
  await Promise.all([uploader.save([copy!], { isSync: false }), note.save()])
  expect(await notes.where().first()).toBe(note)
  // Both writers started from one line and added another; the joined text has both, the sync's
  // line first.
  expect(note.text).toBe('[{"insert":"早饭\\n外婆家\\n公园\\n"}]')
})

// The stored version lies years ahead of the clock. An edit gets 1000 microseconds more, from
// .000009 to .001009; a yielding change gets one more, .000010, so an edit of the same version
// wins over it.
test.each([
  ['an edit', {}, '2031-01-01 00:00:00.001009'],
  ['a change that yields', { yields: true }, '2031-01-01 00:00:00.000010'],
])('%s is later than its own version, however wrong the clock; the edit is the later one', async (_, options, time) => {
  const note = Note.of({ updatedAt: '2031-01-01 00:00:00.000009' })
  await note.save({ isSync: false })
  note.text = 'edited'
  await note.save(options)
  expect(note.updatedAt).toBe(time)
})

test('the wire form is read and written', () => {
  // The negative `local_id` becomes 0 and is written as null, the unknown mode falls back to
  // cloud, and the missing `uuid` is generated.
  const note = Note.fromJson({ local_id: -5, id: 9, error: '', storage_mode: 'other', updated_at: '2024-03-05 08:09:10.5' })
  expect(note.uuid).toBeGreaterThan(0)
  expect(note.toJson()).toEqual({
    local_id: null,
    id: 9,
    created_at: null,
    updated_at: '2024-03-05 08:09:10.500000',
    is_delete: false,
    is_sync: false,
    calendar_id: 0,
    error: '',
    uuid: note.uuid,
    storage_mode: 'cloud',
    is_permanent_sync: false,
  })
  expect(note.isError).toBe(false)
  expect(() => Note.fromJson({ uuid: 'x' })).toThrow('uuid')
})

test('attributes keep what this app does not know, and numbers as they stood', () => {
  // The long `id` is beyond what a JavaScript number holds exactly, and 18.0 would come out as 18
  // if it were parsed and written again. `Theme` is JSON within a string here.
  const note = Note.of({ attribute: '{"weight":18.0,"id":99999999999999999999,"Theme":"{\\"name\\":\\"old\\",\\"future\\":1}","is_top_index":true}' })
  const theme = note.findAttr(Theme)!
  expect(note.findAttr(Theme)).toBe(theme)
  theme.name = 'new'
  note.setAttrObj(theme)
  note.setAttr('parent_id_index', 12, { updateJson: false })
  expect(note.getAttributeIndexData()).toEqual(['is_top_index:true', 'parent_id_index:12'])
  note.removeAttr('is_top_index')
  // `future` stays although `toJson` doesn't return it, and `Theme` is now an object instead of a
  // string.
  expect(note.attribute).toBe('{"weight":18.0,"id":99999999999999999999,"Theme":{"future":1,"name":"new"},"parent_id_index":12}')
  expect(note.findAttr(Theme)).toBe(theme)
})

test('attributes follow the stored text, and objects of unchanged ones stay', () => {
  const note = Note.of({ attribute: '{"Theme":{"name":"a"}}' })
  const theme = note.findAttr(Theme)
  // The whole text is replaced, but the `Theme` in it is equal, so the object made from it before
  // is kept.
  note.attribute = '{"count":2,"Theme":{"name":"a"}}'
  expect([note.getAttr('count'), note.findAttr(Theme)]).toEqual([2, theme])
  expect(note.findAttr(Theme)).toBe(theme)
  note.attribute = '{"Theme":5}'
  expect(() => note.getAttr('Theme', Theme)).toThrow('Theme')
})
