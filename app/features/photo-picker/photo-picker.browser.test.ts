/*
 * Drives the picker in a browser through the helpers of `testing/open.ts`. One test scrolls a
 * large library and checks how few cells exist, the other follows the numbers of chosen photos up
 * to the result.
 */
import { expect, test } from 'vitest'
import { openModule } from '#tests/support/modules.ts'

type Picker = typeof import('./testing/open.ts')

async function openPicker(count: number) {
  const { phone, module } = await openModule<Picker>('/app/features/photo-picker/testing/open.ts')
  await module.open(count)
  const { page } = phone
  const photo = (position: number) => page.getByRole('checkbox', { name: `图片${position},` })
  await photo(1).waitFor()
  return { page, module, photo, press: (name: string) => page.getByRole('button', { name, exact: true }).last().click() }
}

test('20,000 photos are scrolled through with few of them on the page', async () => {
  const { page, photo } = await openPicker(20_000)
  const grid = page.locator('.grid')
  for (let screen = 0; screen < 12; screen++) {
    await grid.evaluate((list) => list.scrollTo(0, list.scrollHeight))
    await page.waitForTimeout(50)
  }
  // A page holds 90 photos by default, so a number of three digits proves that more than the first
  // was read.
  await expect.poll(() => page.getByRole('checkbox').last().getAttribute('aria-label')).toMatch(/^图片\d{3,}/)
  expect(await page.getByRole('checkbox').count()).toBeLessThan(80)
  await expect.poll(() => page.getByRole('checkbox').last().locator('img').count()).toBe(1)
  await grid.evaluate((list) => list.scrollTo(0, 0))
  await photo(1).waitFor()
})

test('photos are numbered as they are chosen, up to the most that are wanted', async () => {
  const { page, module, photo, press } = await openPicker(9)
  for (const position of [5, 2, 7]) await photo(position).click()
  // Three are chosen and `maxAssets` is 3, so a further photo can't be taken.
  expect(await photo(1).isDisabled()).toBe(true)
  // This frees a place: photo 7 moves from number 3 to 2, and photo 1 becomes the third.
  await photo(2).click()
  await photo(1).click()
  expect(await photo(7).locator('.number').textContent()).toBe('2')

  // Ids run against positions: of nine photos, position 5 has id 5, position 7 id 3 and position 1
  // id 9. Without id 5 the choice is 3, 9.
  await module.remove('5')
  await photo(9).waitFor({ state: 'detached' })
  await press('预览 (2)')
  await page.getByText('1/2').waitFor()
  await press('确认 (2/3)')
  expect(await module.result()).toEqual(['3', '9'])
})
