/*
 * Puts five made-up screenshots of four days into the photo library, publishes them day by day
 * with words, and leafs through them in the viewer. Publishing takes the newest day without words
 * each time, so the order of the texts decides which photos they get. The swipes rely on that
 * order: up and down lead to another record, sideways to another photo of the same one.
 */
import { expect, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import { swipe } from '#tests/support/finger.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

interface Library {
  phone: { photoLibrary: { add(files: File[]): Promise<unknown>; open(): Promise<void> } }
}

/** One on each of four days, and a second one on the first. */
const takeScreenshots = ({ page }: Phone) =>
  page.evaluate(async () => {
    const { photoLibrary } = (globalThis as unknown as Library).phone
    // The bar moves with the day, from 9 to 18 on day 1 and from 36 to 45 on day 4, so that the
    // days look different. The two of day 1 show the same picture and differ in name and time.
    // Month 4 is May, as months count from 0.
    const take = async (day: number, minute = 0) => {
      const canvas = new OffscreenCanvas(60, 130)
      canvas.getContext('2d')!.fillRect(day * 9, 0, 9, 130)
      const lastModified = new Date(2025, 4, day, 10, minute).getTime()
      return new File([await canvas.convertToBlob()], `Screenshot_${day}${minute}.png`, { type: 'image/png', lastModified })
    }
    await photoLibrary.add([await take(1), await take(1, 5), await take(2), await take(3), await take(4)])
    await photoLibrary.open()
  })

/** The newest ones that have no words yet. */
async function publishScreenshots(phone: Phone, text: string) {
  const { page } = phone
  await press(phone, '智能相册')
  await press(phone, '显示截图')
  await press(phone, '照片 5')
  await page.getByRole('button', { name: '添加描述...' }).first().click()
  await page.getByLabel('描述').fill(text)
  await press(phone, '发布')
  await page.getByRole('article').filter({ hasText: text }).waitFor()
}

test('screenshots are published from a page of their own, and all photos are leafed through with their words', async () => {
  const phone = await openHome(await startSystem())
  const { page } = phone
  await takeScreenshots(phone)
  // The days go backwards: 车票 gets day 4, 菜谱 day 3, 地图 day 2 and #日记 the two photos of day 1.
  for (const text of ['车票', '菜谱', '地图', '#日记']) await publishScreenshots(phone, text)

  await press(phone, '光阴')
  await page.getByRole('tab', { name: '照片' }).click()
  await press(phone, '列表')
  await page.getByRole('button', { name: /^菜谱/ }).click()
  const viewer = page.getByRole('dialog', { name: '照片' })
  // The neighbours in the viewer are inert, which leaves the record that is being shown.
  const record = viewer.locator('section:not([inert])')
  const turn = async (dx: number, dy: number) => {
    await swipe(page, { x: 195, y: 400 }, dx, dy)
    // The next swipe or look has to wait until the page has settled, or it would meet two records
    // on their way.
    await atRest(page)
  }
  await record.getByText('菜谱').waitFor()
  // Down leads from 菜谱 to the newer 车票. From there three swipes up pass 菜谱 and 地图 and end at #日记.
  await turn(0, 300)
  await record.getByText('车票').waitFor()
  for (const _ of [1, 2, 3]) await turn(0, -300)
  await record.getByText('#日记').waitFor()
  const photo = () => record.locator('.slide:not([inert]) img').last().getAttribute('src')
  const first = await photo()
  // #日记 is the one record with two photos, so a swipe to the left must bring another source.
  await turn(-200, 0)
  expect(await photo()).not.toBe(first)
  await press(phone, '日记')
  await page.getByRole('dialog').getByRole('article').getByText('#日记').waitFor()
})
