/*
 * Tests the store in Node, with several `Store` objects on ports of one `LocalStore` playing the
 * threads of the app. Each test begins with a fresh local store; `page` and `worker` are two
 * threads on it, and `diaries` and `row.save()` work with the store opened last. A change made in
 * one thread travels through the database and comes back as a commit to the objects that the
 * others hold. To get an exact order of events, some tests wrap a port's `postMessage` or
 * `onmessage` and act just before or after a message.
 */
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { Database } from './database.ts'
import { Engine } from './engine.ts'
import { openLocalStore, type LocalStore } from './local-store.ts'
import { NodeEngine } from './node-engine.ts'
import { defineProcedure, NotYet } from './procedure.ts'
import { saveAll } from './row.ts'
import { Store } from './store.ts'
import { diaries, Diary, newRow } from './testing/diary.ts'

let page: Store
let worker: Store

let local: LocalStore

beforeEach(async () => {
  const opened = await openLocalStore()
  page = opened.store
  local = opened.local
  // The name given here comes back as the `origin` of this thread's commits, which a watcher can
  // read.
  worker = new Store(local.connect(), 'sync')
  await worker.open()
})

/** The worker's own object of the same row. */
const workerCopy = async (row: Diary) => (await worker.getMany(diaries, [row.localId]))[0]!

test('one object stands for a stored row, and a change from another thread arrives in it', async () => {
  const row = Diary.of({ title: 'walk', tags: ['a'] })
  const saved = row.save()
  // The id is there before the save has resolved, so a caller can refer to the new row at once.
  expect(row.localId).toBeGreaterThan(0)
  expect(await saved).toBe(row.localId)
  expect(await diaries.where().first()).toBe(row)

  const copy = await workerCopy(row)
  expect(copy).not.toBe(row)
  copy.tags = ['a', 'b']
  await worker.save([copy], {})
  expect(row.tags).toEqual(['a', 'b'])
})

test('changes of two threads to one row are joined, JSON objects key by key', async () => {
  const row = Diary.of({ title: 'walk', attribute: '{"colour":1,"top":true,"future":[1]}' })
  await row.save()
  const copy = await workerCopy(row)

  row.title = 'long walk'
  // Against the stored text, the page changes `colour` and drops `top`, while the worker only adds
  // `reply`. Joined key by key this gives colour 2, no `top`, and the reply: a key that one side
  // took away doesn't come back because the other side still had it.
  row.attribute = '{"colour":2,"future":[1]}'
  Object.assign(copy, { uuid: 5, attribute: '{"colour":1,"top":true,"future":[1],"reply":"hi"}' })
  await worker.save([copy], {})
  // The worker's `uuid` has arrived, yet the title that the page hasn't saved is still its own.
  expect(row).toMatchObject({ uuid: 5, title: 'long walk' })

  await row.save()
  expect(copy.title).toBe('long walk')
  expect(JSON.parse(copy.attribute)).toEqual({ colour: 2, future: [1], reply: 'hi' })
  expect(row.attribute).toBe(copy.attribute)
})

test('what is typed while a save is under way stays and is saved next', async () => {
  const row = Diary.of({ title: 'a' })
  const port = local.connect()
  const send = port.postMessage.bind(port)
  // Types a letter right after each save has left. The first sends "a" and leaves "ab" in the
  // object, the second sends "ab" and leaves "abb". So "ab" is stored, and the last letter waits
  // in the object for another save.
  port.postMessage = (message) => {
    send(message)
    if ('run' in (message as object)) row.title += 'b'
  }
  const slow = new Store(port, 'main')
  await Promise.all([slow.save([row], {}), slow.save([row], {})])
  expect(row.title).toBe('abb')
  expect(await diaries.where().values('title')).toEqual(['ab'])
})

test('what another thread stores while a save is under way can be changed at once', async () => {
  const localId = await Diary.of({ title: 'walk', tags: ['a'] }).save()
  const port = local.connect()
  const slow = new Store(port, 'main')
  const row = (await slow.getMany(diaries, [localId]))[0]!
  const copy = await workerCopy(row)
  const send = port.postMessage.bind(port)
  // Replaced only after `getMany`, so that the read goes through undisturbed. Before the save's
  // message leaves, the worker stores `['a', 'b']` and the row is set back to `['a']`. That equals
  // the value from before the worker's save, but it is a change against the newer one and must
  // outlast the answer to the save.
  port.postMessage = async (message) => {
    copy.tags = ['a', 'b']
    await worker.save([copy], {})
    row.tags = ['a']
    send(message)
  }
  row.title = 'long walk'
  await slow.save([row], {})
  expect(row).toMatchObject({ title: 'long walk', tags: ['a'] })
})

test('a new row with a stored key takes its place and its object', async () => {
  const row = Diary.of({ uuid: 8, title: 'old', weight: 1 })
  await row.save()
  const successor = Diary.of({ uuid: 8, title: 'new' })
  await successor.save()
  // Another `calendar` makes another key: this row is added beside the first, hence the count of
  // 2.
  await Diary.of({ uuid: 8, calendar: 2 }).save()
  expect(successor.localId).toBe(row.localId)
  // The successor replaces all values and isn't joined with the old ones: the weight it doesn't
  // have is gone from the older object, too.
  expect(row).toMatchObject({ title: 'new', weight: undefined })
  expect(await diaries.where().count()).toBe(2)
})

test('a failed write changes nothing and reaches the caller', async () => {
  const row = Diary.of({ title: 'kept' })
  await row.save()
  const heard = vi.fn()
  diaries.watch(heard)
  await expect(failHalfway(row.localId)).rejects.toThrow('half way')
  expect(await diaries.where().count()).toBe(1)
  expect(heard).not.toHaveBeenCalled()

  // A value that can't be stored is refused with the name of its column, and the object can be
  // saved again once the value is mended.
  row.weight = NaN
  await expect(row.save()).rejects.toThrow('weight')
  row.weight = 2
  await row.save()
  expect(await diaries.where().sum('weight')).toBe(2)
})

/**
 * Writes in both directions before it throws: were only the `put` kept, the test would count two
 * rows, and with only the removal none.
 */
const failHalfway = defineProcedure('failHalfway', (tx, localId: number) => {
  tx.put(Diary.of({ title: 'half' }))
  tx.remove(diaries, [localId])
  throw new Error('half way')
})

test('after a write that the file refused, new rows never land on stored ones', async () => {
  const path = join(mkdtempSync(join(tmpdir(), 'store-')), 'file')
  const { local } = await openLocalStore(path)
  const worker = new Store(local.connect(), 'sync')
  await worker.open()
  refuseCommit()
  await expect(Diary.of({ uuid: 1 }).save()).rejects.toThrow('no room')
  await Diary.of({ uuid: 1 }).save()
  await worker.save([Diary.of({ uuid: 2 })], {})
  local.close()

  await openLocalStore(path)
  // A new row with the id of a stored one would take its place, and the list of five would come
  // out shorter. The ids must hold across the refused commit, the second thread and the reopening.
  for (const uuid of [3, 4, 5]) await Diary.of({ uuid }).save()
  expect(await diaries.where().sort('uuid').values('uuid')).toEqual([1, 2, 3, 4, 5])
})

test('without room a save says so, and all that was stored stays', async () => {
  const engine = new NodeEngine()
  const database = new Database(engine)
  const save = (uuid: number, title = '') => database.run('saveRows', [newRow(Diary.of({ uuid, title }))], '')
  save(1)
  // SQLite doesn't set this limit below the present size, so 1 means that the file can't grow. The
  // title of 400,000 characters needs more pages and fails; the small row after it still fits into
  // those that exist.
  engine.run('PRAGMA max_page_count = 1')
  expect(() => save(2, 'long'.repeat(100_000))).toThrow('已有的记录都还在')
  save(3)
  expect(database.read(diaries.where().data, { columns: ['uuid'] })).toEqual([[1], [3]])
})

/**
 * Makes the next `COMMIT` fail, and that one alone: the spy takes itself away before it throws, so
 * whatever is run afterwards reaches the real method. It sits on the prototype, hence `call` with
 * the engine that was asked.
 */
function refuseCommit() {
  const { run } = Engine.prototype
  const refusal = vi.spyOn(Engine.prototype, 'run').mockImplementation(function (this: Engine, sql, values) {
    if (sql !== 'COMMIT') return run.call(this, sql, values)
    refusal.mockRestore()
    throw new Error('no room')
  })
}

test('a write that needs something not yet loaded happens once, when that is there; reads go on', async () => {
  const loaded = Promise.withResolvers<void>()
  let isLoaded = false
  const write = defineProcedure('writeWhenLoaded', (tx) => {
    tx.put(Diary.of({ title: 'late' }))
    if (!isLoaded) throw new NotYet(loaded.promise)
  })
  const written = write(undefined)
  expect(await diaries.where().count()).toBe(0)
  isLoaded = true
  loaded.resolve()
  await written
  // The first attempt had put its row before it threw. One row, not two, shows that the attempt
  // was undone before the repeat.
  expect(await diaries.where().count()).toBe(1)
})

test('a silent commit wakes no watcher but refreshes every object', async () => {
  const row = Diary.of({ title: 'a' })
  await row.save()
  const heard = vi.fn()
  const cancel = diaries.watch(heard)
  const copy = await workerCopy(row)
  copy.title = 'b'
  await worker.save([copy], { silent: true })
  expect([row.title, heard.mock.calls.length]).toEqual(['b', 0])

  copy.title = 'c'
  await worker.save([copy], {})
  // Exactly one call in all: the silent commit hasn't come late either.
  expect(heard).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ put: [row.localId], origin: 'sync' }))
  cancel()
})

test('a commit of many rows refreshes the objects that are held', async () => {
  const rows = Array.from({ length: 100 }, (_, uuid) => Diary.of({ uuid }))
  await page.save(rows, {})
  const copies = await worker.findRows(diaries, diaries.where().data)
  for (const copy of copies) copy.title = `t${copy.uuid}`
  await worker.save(copies, {})
  // With so many rows the objects may catch up only after the save has resolved.
  await vi.waitFor(() => expect(rows.every((row) => row.title === `t${row.uuid}`)).toBe(true))
})

test('a value can be taken away', async () => {
  const row = Diary.of({ weight: 3, date: '2024-03-01 08:00:00.000000' })
  await row.save()
  row.weight = row.date = undefined
  await row.save()
  expect(await diaries.where({ weight: undefined, date: undefined }).count()).toBe(1)
})

test('a removed row can be saved again', async () => {
  const row = Diary.of({ uuid: 3, title: 'a', tags: ['x'] })
  await row.save()
  await diaries.remove([row.localId])
  expect(await diaries.get(row.localId)).toBeUndefined()
  // Nothing in the object has changed since its first save, so the row must be written whole, its
  // tags included, not just its changes.
  await row.save()
  expect(await diaries.where(({ tags }) => tags.has('x')).first()).toBe(row)
})

test('a live query follows changes and falls silent when cancelled', async () => {
  const seen: string[] = []
  const cancel = diaries.where({ calendar: 1 }).live((rows) => seen.push(rows.map(({ title }) => title).join()))
  // The query answers at once with no rows, and joining none gives an empty text.
  await vi.waitFor(() => expect(seen).toEqual(['']))
  await Promise.all(['a', 'b', 'c'].map((title, uuid) => Diary.of({ uuid, calendar: 1, title }).save()))
  await vi.waitFor(() => expect(seen.at(-1)).toBe('a,b,c'))
  const after = Diary.of({ uuid: 9, calendar: 1 }).save()
  cancel()
  // The save began before the cancelling but ends after it; from here on its commit must not be
  // heard.
  const count = seen.length
  await after
  expect(seen.length).toBe(count)
})

test('the file keeps its rows, their ids and what it does not know', async () => {
  const path = join(mkdtempSync(join(tmpdir(), 'store-')), 'file')
  const first = await openLocalStore(path)
  const row = Diary.of({ title: 'kept', tags: ['a'] })
  await row.save()
  first.local.close()

  const { DatabaseSync } = await import('node:sqlite')
  const file = new DatabaseSync(path)
  // Now the table has a column that the app doesn't know and lacks one that it does. Opening must
  // add `weight` again, and saving the row must leave its `mood` alone.
  file.exec(`ALTER TABLE "Diary" ADD COLUMN mood TEXT; UPDATE "Diary" SET mood = 'glad'; ALTER TABLE "Diary" DROP COLUMN weight`)
  file.exec(`UPDATE store SET value = '' WHERE name = 'schema'`)

  const second = await openLocalStore(path)
  const again = (await diaries.where().first())!
  expect(again).toMatchObject({ localId: row.localId, title: 'kept', tags: ['a'], weight: undefined })
  again.weight = 4
  await again.save()
  expect(await Diary.of({ uuid: 1 }).save()).not.toBe(row.localId)
  second.local.close()
  expect(file.prepare('SELECT mood, weight FROM "Diary"').get()).toMatchObject({ mood: 'glad', weight: 4 })

  file.exec('PRAGMA user_version = 99')
  await expect(openLocalStore(path)).rejects.toThrow('更新')
})

test('rows are found by what only a later version of the app derives from them', async () => {
  const path = join(mkdtempSync(join(tmpdir(), 'store-')), 'file')
  const first = await openLocalStore(path)
  await Diary.of({ title: '公园' }).save()
  first.local.close()
  const file = new NodeEngine(path)
  // This table holds the elements of the derived column `words`. It has to be filled again from
  // the rows, as their own table doesn't keep them.
  file.run('DROP TABLE "Diary.words"')
  file.run(`UPDATE store SET value = '' WHERE name = 'schema'`)

  // The getter fails on its first use only, with a promise that is already kept; later uses get
  // the real words. Opening must cope with that and not lose the row's words.
  vi.spyOn(Diary.prototype, 'words', 'get').mockImplementationOnce(() => {
    throw new NotYet(Promise.resolve())
  })
  await Database.open(file)
  file.close()
  await openLocalStore(path)
  expect(await diaries.where(({ words }) => words.has('公园')).count()).toBe(1)
})

test('a thread may end while it hears of many rows that others write', async () => {
  const rows = Array.from({ length: 300 }, (_, uuid) => Diary.of({ uuid }))
  await saveAll(rows)
  const port = local.connect()
  const brief = new Store(port, 'brief')
  await brief.open()
  await brief.getMany(diaries, [rows[0]!.localId])
  const hear = port.onmessage!
  // The thread ends in the middle of hearing, after its store has handled the message. The save of
  // the other rows must still be completed.
  port.onmessage = (event) => {
    hear.call(port, event)
    brief.close()
  }
  for (const row of rows) row.title = 'walk'
  await saveAll(rows)
  expect(await diaries.where({ title: 'walk' }).count()).toBe(300)
})
