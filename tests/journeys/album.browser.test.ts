import { DatabaseSync } from 'node:sqlite'
import { expect, test } from 'vitest'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

declare const phone: {
  photoLibrary: { add(files: File[]): Promise<unknown> }
  tutorials: { set(isWanted: boolean): void }
}

/** Four of one morning, and one of the evening. */
const takePhotos = ({ page }: Phone) =>
  page.evaluate(async () => {
    const canvas = new OffscreenCanvas(60, 40)
    canvas.getContext('2d')!.fillRect(0, 0, 30, 40)
    const picture = await canvas.convertToBlob({ type: 'image/jpeg' })
    const times = ['10:00', '10:10', '10:20', '10:30', '19:00'].map((time) => new Date(`2025-05-01T${time}`).getTime())
    const photos = times.map((lastModified, i) => new File([picture], `IMG_${i}.jpg`, { type: picture.type, lastModified }))
    await phone.photoLibrary.add(photos)
  })

test("a day's photos are sorted, looked through, noted and published; nothing else leaves the phone", async () => {
  const system = await startSystem()
  const mine = await openHome(system)
  const { page } = mine
  await takePhotos(mine)
  await page.evaluate(() => phone.tutorials.set(true))
  for (const name of ['继续', '继续', '立即解锁', '继续授权']) await press(mine, name)
  await page.getByText('免费解锁智能记录功能').waitFor({ state: 'detached' })

  await press(mine, '智能相册')
  const morning = page.getByRole('article').filter({ hasText: '10:30' })
  await morning.getByText('添加描述...').click()
  const words = page.getByLabel('描述')
  await words.fill('湖边的一天。'.repeat(99))
  const [text, tip] = await Promise.all([words.boundingBox(), page.getByText('自动保存在本地').boundingBox()])
  expect(tip!.y).toBeGreaterThanOrEqual(text!.y + text!.height)
  await words.fill('湖边的一天')
  await press(mine, '返回')
  await press(mine, '返回')
  await morning.getByText('湖边的一天').click()
  await press(mine, '移除照片 4')
  await press(mine, '发布')

  const card = page.getByRole('article').filter({ hasText: '湖边的一天' })
  await expect.poll(() => card.locator('img').count()).toBe(3)
  const server = new DatabaseSync(`${system.dataDir}/server.db`, { readOnly: true })
  const sent = server.prepare('SELECT count(DISTINCT number) AS files FROM file_parts')
  await expect.poll(() => sent.get()).toEqual({ files: 3 })
})
