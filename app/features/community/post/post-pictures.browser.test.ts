import { expect, test } from 'vitest'
import { openModule } from '#tests/support/modules.ts'

test('a dot shows its picture, in the form of that picture', async () => {
  const { phone: { page }, module } = await openModule<typeof import('./testing/open-pictures.ts')>(
    '/app/features/community/post/testing/open-pictures.ts',
  )
  await module.openPictures()
  const shown = page.locator('.sheet:not([inert]) .picture')
  const look = async () => [await shown.getAttribute('aria-label'), Math.round((await shown.boundingBox())!.height)]
  await expect.poll(look).toEqual(['第1张图片', 195])
  await page.getByRole('button', { name: '看第3张' }).click()
  await expect.poll(look).toEqual(['第3张图片', 390])
  await page.getByRole('button', { name: '看第2张' }).click()
  await expect.poll(look).toEqual(['第2张图片', 591])
})
