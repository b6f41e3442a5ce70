/*
 * Scrolls the pager by whole widths of its view and reads from the card's label where it has come
 * to.
 */
import { expect, test } from 'vitest'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'

test('before the first of many cards stands the last', async () => {
  const { page, open } = await samplesOnPhone()
  await open('tabs/CardCarousel')
  const place = page.getByRole('img', { name: /^第\d+张/ })
  const turn = (cards: number) => page.locator('.pager').evaluate((view, cards) => view.scrollBy(cards * view.clientWidth, 0), cards)
  // Each move starts where the last one ended: back from 1 to 30, then on to 1 and 2.
  for (const [cards, expected] of [[-1, 30], [1, 1], [1, 2]] as const) {
    await turn(cards)
    await expect.poll(() => place.getAttribute('aria-label')).toBe(`第${expected}张，共30张`)
  }
})
