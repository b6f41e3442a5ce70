/*
 * Runs the store in a real browser through Playwright, to see what a killed app, a second tab and
 * a damaged file do to it. Modules are loaded into the page and driven by `evaluate`, whose
 * callbacks run there and get outer values such as `first` only as an argument. The first two
 * tests share one phone; those that damage a file each fill one on a phone of their own.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone, type Phone } from '#tests/support/phone.ts'

let phone: Phone

beforeAll(async () => {
  phone = await openPhone(sources, { alone: true })
})

const loadStore = (page: Page) => loadModule<typeof import('./testing/page/page.ts')>(page, '/app/store/testing/page/page.ts')

test('whenever the phone ends the app, the file opens and holds every confirmed save', async () => {
  // The second round starts with a file that has outlived a kill already. Its uuids begin at
  // 10,000, so its query leaves out the rows of the first.
  for (const first of [0, 10_000]) {
    let confirmed = -1
    await phone.page.exposeFunction('confirm', (uuid: number) => (confirmed = uuid))
    const store = await loadStore(phone.page)
    await store.evaluate(async ({ opened, saveAll, Diary }, first) => {
      await opened
      // Nobody awaits the next call, so `evaluate` returns while pair after pair is saved until
      // the kill. A pair is confirmed by its first `uuid`, once `saveAll` has resolved.
      const save = async (uuid: number) => {
        await saveAll([Diary.example(uuid), Diary.example(uuid + 1)])
        window.confirm(uuid as never)
        void save(uuid + 2)
      }
      void save(first)
    }, first)
    await expect.poll(() => confirmed).toBeGreaterThan(first + 40)
    await phone.kill()

    await phone.open()
    const reopened = await loadStore(phone.page)
    const uuids = await reopened.evaluate(async ({ opened, diaries }, first) => {
      await opened
      return diaries.where(({ uuid }) => uuid.atLeast(first)).sort('uuid').values('uuid')
    }, first)
    // If `confirmed` is 42 in the first round, 22 pairs are confirmed, so at least 42 - 0 + 2 = 44
    // rows must be there. There may be more: a pair can be stored whose confirmation the kill cut
    // off.
    expect(uuids.length).toBeGreaterThanOrEqual(confirmed - first + 2)
    expect(uuids).toEqual(uuids.map((_, index) => first + index))
    // Both rows of a pair go into one save: an odd number would mean that half a pair was stored.
    expect(uuids.length % 2).toBe(0)
    await phone.open()
  }
})

test('a second tab says that the app is open elsewhere and can take over', async () => {
  const first = await loadStore(phone.page)
  await first.evaluate(async ({ opened, Diary }) => {
    await opened
    await Diary.of({ uuid: 99_999, title: 'first tab' }).save()
  })
  const second = await loadStore(await phone.openPage())
  await expect.poll(() => second.evaluate(({ log }) => log)).toEqual(['elsewhere'])
  expect(await first.evaluate(({ diaries }) => diaries.where({ uuid: 99_999 }).count())).toBe(1)

  const titles = await second.evaluate(async ({ takeOver, opened, diaries }) => {
    takeOver()
    await opened
    return diaries.where({ uuid: 99_999 }).values('title')
  })
  expect(titles).toEqual(['first tab'])
  // Giving up the file ends the first tab's worker, so a later question there must fail with a
  // message instead of waiting for an answer.
  expect(await first.evaluate(({ log }) => log)).toEqual(['taken'])
  await expect(first.evaluate(({ diaries }) => diaries.where().count())).rejects.toThrow('其他窗口')
})

const loadFile = (page: Page) => loadModule<typeof import('./testing/page/file.ts')>(page, '/app/store/testing/page/file.ts')

/** A phone on which the app was closed with 300 rows in its file. */
async function openFilled() {
  const phone = await openPhone(sources)
  const store = await loadStore(phone.page)
  await store.evaluate(async ({ opened, saveAll, Diary }) => {
    await opened
    await saveAll(Array.from({ length: 300 }, (_, uuid) => Diary.example(uuid)))
  })
  const file = await loadFile(phone.page)
  await expect.poll(() => file.evaluate(({ isAtRest }) => isAtRest('第299天'))).toBe(true)
  await phone.open()
  return phone
}

test('a file whose name is damaged keeps its rows', async () => {
  const phone = await openFilled()
  await (await loadFile(phone.page)).evaluate(({ damageName }) => damageName())
  const store = await loadStore(phone.page)
  expect(await store.evaluate(({ opened, diaries }) => opened.then(() => diaries.where().count()))).toBe(300)
})

test.for(['SQLite format', '第150天'])('damage where "%s" stands costs a few rows, and new ones land on nothing', async (text) => {
  const phone = await openFilled()
  await (await loadFile(phone.page)).evaluate(({ damage }, text) => damage(text), text)

  // Damage that isn't on the way of the start shows in the first question.
  const damaged = await loadStore(phone.page)
  await damaged.evaluate(({ opened, diaries }) => opened.then(() => diaries.where().find()).catch(() => {}))
  await expect.poll(() => damaged.evaluate(({ log }) => log)).toHaveLength(1)
  await phone.open()

  const rescued = await loadStore(phone.page)
  const uuids = await rescued.evaluate(async ({ opened, saveAll, diaries, Diary }) => {
    await opened
    for (const uuid of [1000, 1001, 1002]) await saveAll([Diary.example(uuid)])
    return diaries.where().sort('uuid').values('uuid')
  })
  // The three new rows count too: 281 in all means that at least 278 of the 300 old ones came
  // through.
  expect(uuids.length).toBeGreaterThan(280)
  expect(uuids.slice(-4)).toEqual([299, 1000, 1001, 1002])
})
