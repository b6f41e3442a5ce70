/*
 * Drives the tab sample with a real finger and real clicks, and checks that strip, mark and pages
 * agree. One phone serves all the tests, and the sample is opened anew before each. Positions are
 * polled, since the pages and the mark are still moving when a gesture ends.
 */
import type { Page } from 'playwright-core'
import { beforeAll, beforeEach, expect, test } from 'vitest'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'
import { putFinger, swipe } from '#tests/support/finger.ts'

let page: Page
let samples: Awaited<ReturnType<typeof samplesOnPhone>>

beforeAll(async () => {
  samples = await samplesOnPhone()
  page = samples.page
})

beforeEach(async () => {
  await samples.open('tabs/TabView')
  await page.getByRole('listitem').first().waitFor()
})

const start = { x: 300, y: 600 }

const selected = () => page.getByRole('tab', { selected: true }).textContent()
const mark = async () => (await page.locator('.mark').boundingBox())!
const scrolled = (selector: string) =>
  page.locator(selector).first().evaluate(({ scrollLeft, scrollTop }) => [scrollLeft > 0, scrollTop > 0])

test('the mark stretches with the pages and comes to rest under the new tab', async () => {
  const finger = await putFinger(page, start)
  await finger.slide(-250, 10)
  // The finger is still down here. At rest the mark is 25 wide, so more than 40 shows that it is
  // stretching.
  await expect.poll(async () => (await mark()).width).toBeGreaterThan(40)
  await finger.lift()
  await expect.poll(selected).toContain('小满')
  const tab = (await page.getByRole('tab', { name: '小满' }).boundingBox())!
  // 12.5 is half the resting width, which turns the mark's left edge into its middle.
  await expect.poll(async () => (await mark()).x + 12.5).toBeCloseTo(tab.x + tab.width / 2, 0)
  expect(await scrolled('.list')).toEqual([false, false])
})

test('a finger that scrolls the list turns no page', async () => {
  await swipe(page, start, -40, -250)
  // The list's scrolling is awaited first; otherwise the pager could pass the next check merely
  // because nothing had moved yet.
  await expect.poll(() => scrolled('.list')).toEqual([false, true])
  expect(await scrolled('.pager')).toEqual([false, false])
})

test('a tab far off comes at once, with no page between, and is scrolled into sight', async () => {
  await page.getByRole('tab', { name: '账本' }).click()
  const isInert = () => page.locator('.pager > section').evaluateAll((pages) => pages.map((page) => page.matches('[inert]')))
  // The list must have exactly two entries, the page left behind and the one shown; a page drawn
  // between them would add a third.
  await expect.poll(isInert).toEqual([true, false])
  expect(await selected()).toContain('账本')
  await expect.poll(async () => (await page.getByRole('tab', { name: '账本' }).boundingBox())!.x).toBeLessThan(390)
})
