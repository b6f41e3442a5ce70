/*
 * Opens the WaterfallFlow sample in a browser, notes where its visible items lie, and compares
 * those places before and after a trip to the end.
 */
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'
import { atRest } from '#tests/support/at-rest.ts'

let page: Page

beforeAll(async () => {
  const samples = await samplesOnPhone()
  page = samples.page
  await samples.open('lists/WaterfallFlow')
  await page.getByRole('listitem').nth(4).waitFor()
})

const places = () =>
  page.getByRole('listitem').evaluateAll((items) =>
    items.filter((item) => getComputedStyle(item).visibility === 'visible').map((item) => {
      const { left, top, width } = item.getBoundingClientRect()
      return [item.ariaPosInSet, left, top, width]
    }),
  )

async function scrollTo(top: number) {
  await page.locator('.waterfall').evaluate((list, top) => list.scrollTo({ top, behavior: 'instant' }), top)
  await atRest(page)
}

test('two columns load on to the end, hold only what is near, and are the same on the way back', async () => {
  const before = await places()
  // Two columns fill the width: 192.5 + a gap of 5 + 192.5 = 390, and both first items share one
  // top.
  expect(before.slice(0, 2).map((place) => place.slice(1))).toEqual([[0, before[0]![2], 192.5], [197.5, before[0]![2], 192.5]])
  // The browser cuts 1e6 down to the present end; more rows may load there, so the jump repeats
  // until the closing words show.
  while (!(await page.getByText('没有更多了').isVisible())) await scrollTo(1e6)
  expect((await places()).length).toBeLessThan(30)
  await scrollTo(0)
  expect((await places()).slice(0, 5)).toEqual(before.slice(0, 5))
})
