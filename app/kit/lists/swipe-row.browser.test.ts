/*
 * Draws the first row of a sample list aside with the mouse: 170 pixels uncover its action, 340
 * take the row away.
 */
import { expect, test } from 'vitest'
import { samplesOnPhone } from '#app/features/samples/testing/samples-on-phone.ts'
import { atRest } from '#tests/support/at-rest.ts'

test('a row drawn aside offers its actions until something else is touched, and goes with a long swipe', async () => {
  const { page, open } = await samplesOnPhone()
  await open('lists/ShrinkingHeader')
  await atRest(page)
  const first = page.getByRole('listitem').first()
  const text = await first.innerText()
  const swipe = async (length: number) => {
    const { x, y, width } = (await first.boundingBox())!
    await page.mouse.move(x + width - 20, y + 60)
    await page.mouse.down()
    // Eight steps make this a series of moves, and 2 pixels down keep it almost level.
    await page.mouse.move(x + width - 20 - length, y + 62, { steps: 8 })
    await page.mouse.up()
  }
  const remove = page.getByRole('button', { name: '删除' })
  await swipe(170)
  await remove.waitFor()
  await page.getByRole('listitem').nth(1).click()
  await remove.waitFor({ state: 'detached' })
  expect(await first.innerText()).toBe(text)
  await swipe(340)
  // The locator is resolved afresh at each poll, so it reads whichever row is first by then.
  await expect.poll(() => first.innerText()).not.toBe(text)
})
