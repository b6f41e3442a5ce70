import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { Browser } from '#tests/support/browser.ts'
import { closeLater } from '#tests/support/scope.ts'
import type { StorePage } from './testing/page/page.ts'
import { servePage } from './testing/store-page.ts'

declare const window: Window & StorePage

const patience = { timeout: 30_000 }

let site: Awaited<ReturnType<typeof servePage>>
let profile: string
let browser: Browser

beforeAll(async () => {
  site = await servePage()
  profile = await mkdtemp(join(tmpdir(), 'store-'))
  browser = new Browser(profile)
})

afterAll(async () => {
  await browser.close()
  await site.close()
  await rm(profile, { recursive: true, force: true, maxRetries: 5 })
})

async function openPage() {
  const page = closeLater(await (await browser.open()).newPage())
  await page.goto(site.address)
  return page
}

test('whenever the phone ends the app, the file opens and holds every confirmed save', async () => {
  for (const round of [0, 1]) {
    const page = await openPage()
    let confirmed = -1
    await page.exposeFunction('confirm', (uuid: number) => (confirmed = uuid))
    await page.evaluate(async (first) => {
      await window.opened
      const save = async (uuid: number) => {
        await window.saveAll([window.Diary.example(uuid), window.Diary.example(uuid + 1)])
        window.confirm(uuid as never)
        void save(uuid + 2)
      }
      void save(first)
    }, round * 10_000)
    await expect.poll(() => confirmed, patience).toBeGreaterThan(round * 10_000 + 40)
    await browser.kill()

    const reopened = await openPage()
    const uuids = await reopened.evaluate(async (first) => {
      await window.opened
      return window.diaries.where(({ uuid }) => uuid.atLeast(first)).sort('uuid').values('uuid')
    }, round * 10_000)
    expect(uuids.length).toBeGreaterThanOrEqual(confirmed - round * 10_000 + 2)
    expect(uuids).toEqual(uuids.map((_, index) => round * 10_000 + index))
    expect(uuids.length % 2).toBe(0)
    await reopened.close()
  }
})

test('a second tab says that the app is open elsewhere and can take over', async () => {
  const first = await openPage()
  await first.evaluate(async () => {
    await window.opened
    await window.Diary.of({ uuid: 99_999, title: 'first tab' }).save()
  })
  const second = await openPage()
  await expect.poll(() => second.evaluate(() => window.log), patience).toEqual(['elsewhere'])
  expect(await first.evaluate(() => window.diaries.where({ uuid: 99_999 }).count())).toBe(1)

  const titles = await second.evaluate(async () => {
    window.takeOver()
    await window.opened
    return window.diaries.where({ uuid: 99_999 }).values('title')
  })
  expect(titles).toEqual(['first tab'])
  expect(await first.evaluate(() => window.log)).toEqual(['taken'])
  await expect(first.evaluate(() => window.diaries.where().count())).rejects.toThrow('其他窗口')
})
