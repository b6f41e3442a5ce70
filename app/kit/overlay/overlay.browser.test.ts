/*
 * Drives sheets, dialogs and the progress display in a real page and checks what they answer. All
 * tests share one page that is opened once, so each has to close what it opened; only the list of
 * answers is emptied before each test. Taps and drags go through the browser, while opening,
 * hiding and the back button go through the functions of the loaded module.
 */
import type { Page } from 'playwright-core'
import { beforeAll, beforeEach, expect, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import { swipe } from '#tests/support/finger.ts'
import { openModule } from '#tests/support/modules.ts'

let page: Page
let kit: Awaited<ReturnType<typeof openModule<typeof import('./testing/choices.ts')>>>['module']

beforeAll(async () => {
  const opened = await openModule<typeof import('./testing/choices.ts')>('/app/kit/overlay/testing/choices.ts')
  page = opened.phone.page
  kit = opened.module
  await kit.openPage()
})

beforeEach(() => kit.forgetAnswers())

const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
const isShown = (name: string) => page.getByRole('button', { name, exact: true }).isVisible()
/**
 * Polls, since an answer may reach the list a moment after the tap.
 */
const answers = () => expect.poll(kit.readAnswers)

async function drag(from: string, distance: number) {
  const { x, y } = (await page.getByRole('button', { name: from, exact: true }).boundingBox())!
  await swipe(page, { x: x + 5, y: y + 5 }, 0, distance)
}

test('queued sheets come one after the other, and each gives its own answer', async () => {
  for (const choice of ['一', '二', '三']) await kit.askInSheet([choice], true)
  await atRest(page)
  expect([await isShown('一'), await isShown('二')]).toEqual([true, false])
  for (const choice of ['一', '二', '三']) await press(choice)
  await answers().toEqual(['一', '二', '三'])
})

test('sheets over each other dim the page once', async () => {
  // Adds up the opacity of every sheet's mask, so three sheets that each dimmed the page would
  // give more than 1.
  const dimness = () =>
    page.locator('.sheet > .mask').evaluateAll((masks) => masks.reduce((sum, mask) => sum + Number(getComputedStyle(mask).opacity), 0))
  for (const choice of ['一', '二', '三']) await kit.askInSheet([choice])
  await atRest(page)
  expect(await dimness()).toBe(1)
  for (const choice of ['三', '二']) await press(choice)
  await atRest(page)
  expect(await dimness()).toBe(1)
  // Closes the last sheet, which would otherwise lie over the page in the next test.
  await press('一')
})

test('a sheet is drawn down only where its list has nothing left to scroll back', async () => {
  const days = Array.from({ length: 20 }, (_, day) => `${day + 1}日`)
  await kit.askInSheet(days)
  await atRest(page)
  await drag('4日', -120)
  // The list was scrolled by the drag before, so this one only scrolls it back and the sheet stays
  // open without an answer.
  await drag('5日', 60)
  await atRest(page)
  expect(await kit.readAnswers()).toEqual([])
  await page.locator('ul').last().evaluate((list) => list.scrollTo(0, 0))
  // With the list at its top the same direction now moves the sheet, which closes with undefined.
  await drag('1日', 300)
  await answers().toEqual([undefined])
})

test('a dialog above the pages can be hidden, and gives one answer', async () => {
  await kit.askAbove(['好'])
  await kit.hide()
  expect([await isShown('好'), await isShown('页面')]).toEqual([false, true])
  await kit.show()
  await press('好')
  await kit.askAbove(['不'])
  // Lands beside the content, on the mask, which closes the dialog without a result.
  await page.mouse.click(200, 700)
  await answers().toEqual(['好', undefined])
})

test('the back button closes what lies on top, but never ends the waiting', async () => {
  await kit.askAbove(['好'])
  await kit.systemBack()
  await answers().toEqual([undefined])
  await kit.showProgressDialog()
  await kit.showProgressDialog()
  await kit.systemBack()
  // Two calls without a `dialogId` show two bars; the back button ends neither, and the single
  // dismissal below ends both.
  expect(await page.getByRole('progressbar').count()).toBe(2)
  await kit.dismissProgressDialog()
  await expect.poll(() => page.getByRole('progressbar').count()).toBe(0)
})

test('whoever is logged out finds nothing above the pages any more', async () => {
  await kit.askAbove(['编辑'])
  await kit.showProgressDialog()
  await kit.closeOverlays()
  await answers().toEqual([undefined])
  expect([await isShown('编辑'), await page.getByRole('progressbar').count()]).toEqual([false, 0])
})

test('the second tap on what began the waiting does not end it', async () => {
  await kit.startWaiting()
  // The clock stands still here, so this tap comes at the very moment the waiting began; the same
  // tap counts once a second has passed.
  await page.mouse.click(200, 700)
  expect(await kit.readAnswers()).toEqual([])
  await kit.passTime()
  await page.mouse.click(200, 700)
  await answers().toEqual(['left'])
})
