/*
 * Drives the photo manager in browser pages, from choosing files to deleting photos. The helpers
 * build on each other: a published record's card leads to the manager, and adding photos needs the
 * manager open first. One test follows two photos through a lost network and a restart; the other
 * compares what two phones show after photos are added and deleted.
 */
import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { openHome, press, publish } from '#tests/journeys/entrance.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'

const buffer = await readFile('app/platform/testing/beach.jpg')

const card = (phone: Phone) => phone.page.getByRole('article').filter({ hasText: '公园' })
const pictures = (phone: Phone) => phone.page.locator('section').filter({ hasText: '管理照片' }).locator('li img')
const waiting = (phone: Phone) => phone.page.getByRole('button', { name: '等待上传' })

async function openManager(phone: Phone) {
  await card(phone).getByText('公园').first().click()
  await press(phone, '更多')
  await phone.page.getByRole('menuitem', { name: '添加图片' }).click()
}

async function add(phone: Phone, count: number) {
  await press(phone, '添加照片')
  await press(phone, '暂不授权')
  // The wait starts before the press that opens the chooser, since an event fired earlier would be
  // missed.
  const chooser = phone.page.waitForEvent('filechooser')
  await press(phone, '点击设置可访问的资源')
  const files = Array.from({ length: count }, (_, index) => ({ name: `${index}.jpg`, mimeType: 'image/jpeg', buffer }))
  await (await chooser).setFiles(files)
  for (let index = 0; index < count; index++) await phone.page.getByRole('checkbox').nth(index).click()
  // The button's name carries the number of ticks, so two files must both be ticked before "确认
  // (2/16)" can be found.
  await press(phone, `确认 (${count}/16)`)
}

test('photos are in their record at once, though the network fails and the app dies', async () => {
  const phone = await openHome(await startSystem(), { alone: true })
  await publish(phone, '公园')
  await phone.keepApp()
  await phone.goOffline()
  await openManager(phone)
  await add(phone, 2)
  await waiting(phone).nth(1).waitFor()
  await phone.kill()
  await phone.open()
  // The phone is still offline here, so both photos must come from what it kept itself.
  await card(phone).getByRole('button', { name: '照片 2' }).waitFor()
  await openManager(phone)
  await waiting(phone).nth(1).waitFor()
  await phone.goOnline()
  // The locator is looked up anew, so the first one is detached only when no photo waits any more.
  await waiting(phone).first().waitFor({ state: 'detached' })
})

/** Pictures of the record that are really seen. */
const shown = (phone: Phone) =>
  card(phone).getByAltText('', { exact: true }).evaluateAll((all) => all.filter((it) => (it as HTMLImageElement).naturalWidth).length)

test('what is chosen is taken out and nothing else, on the other phone too, which was cut off from the photos', async () => {
  const system = await startSystem()
  const phone = await openHome(system)
  const other = await openHome(system)
  await publish(phone, '公园')
  // Set before any photo is added; otherwise this phone could load them, and the three
  // placeholders awaited below would not appear.
  await other.page.route('**/upload/**', (route) => route.abort())
  await openManager(phone)
  await add(phone, 3)
  await other.page.getByAltText('图片无法显示').nth(2).waitFor()
  await other.page.unroute('**/upload/**')
  await other.goOffline()
  await other.goOnline()
  await expect.poll(() => shown(other)).toBe(3)
  const third = pictures(phone).nth(2)
  // Read before the deletion, because afterwards nothing stands at index 2: the photo that is left
  // moves to the front and is known by this address alone.
  const src = await third.getAttribute('src')
  await press(phone, '编辑')
  for (const position of [1, 2]) await phone.page.getByRole('checkbox', { name: `照片 ${position}` }).click()
  await press(phone, '删除 2')
  await third.waitFor({ state: 'detached' })
  expect(await pictures(phone).getAttribute('src')).toBe(src)
  await expect.poll(() => shown(other)).toBe(1)
})
