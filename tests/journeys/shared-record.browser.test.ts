/*
 * Follows records between phones, first among the members of a family who share a calendar, then
 * between two devices of one user while one of them is offline. Both tests use the same server but
 * different accounts, so the counts of the second are not touched by the first. The helpers wait
 * until a change shows on the phone that made it; the tests then look for it on the other one.
 */
import { readFile } from 'node:fs/promises'
import { beforeAll, expect, test } from 'vitest'
import { openMenuOf } from '#tests/support/finger.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'
import { openHome, press, publish, shareCalendar } from './entrance.ts'

const mother = '13800000001'
const father = '13800000002'

let system: System

beforeAll(async () => {
  system = await startSystem()
})

const card = (phone: Phone, text: string) => phone.page.getByRole('article').filter({ hasText: text })

/** No other page leads there yet. */
const openSharedCalendar = (phone: Phone) =>
  phone.page.evaluate(`{
    const current = phone.pages.getUserRoles().find(({ isShared }) => isShared)
    void phone.pages.toNamed('/home/menstruation/big-event', { arguments: { current } })
  }`)

async function addPhotos(phone: Phone) {
  const buffer = await readFile('app/platform/testing/beach.jpg')
  await press(phone, '相册')
  await press(phone, '暂不授权')
  // The wait for the chooser starts before the press that opens it, and is awaited only
  // afterwards, so the event can't be missed.
  const chooser = phone.page.waitForEvent('filechooser')
  await press(phone, '点击设置可访问的资源')
  // The same picture is given twice under two names, which is enough to have two photos to tick.
  await (await chooser).setFiles(['1.jpg', '2.jpg'].map((name) => ({ name, mimeType: 'image/jpeg', buffer })))
  for (const index of [0, 1]) await phone.page.getByRole('checkbox').nth(index).click()
  await press(phone, '确认 (2/4)')
  await phone.page.getByRole('button', { name: '移除照片' }).nth(1).waitFor()
}

async function remove(phone: Phone, text: string) {
  // The menu opens on the text itself, and the deletion has to be confirmed. The card must be gone
  // here before the test may go on.
  await openMenuOf(card(phone, text).getByText(text, { exact: true }))
  await phone.page.getByRole('menuitem', { name: '删除' }).click()
  await press(phone, '删除')
  await card(phone, text).waitFor({ state: 'detached' })
}

const timeOf = (phone: Phone, text: string) => card(phone, text).getByRole('button', { name: '更改时间' })

/** Moves it to another hour of its day, and answers with its new time. */
async function move(phone: Phone, text: string) {
  const [hour, minute] = (await timeOf(phone, text).textContent())!.split(':')
  // Takes 07 unless the record already has that hour, then 08, so the time does change: 09:15
  // becomes 07:15, and 07:15 becomes 08:15.
  const other = hour === '07' ? '08' : '07'
  await timeOf(phone, text).click()
  const wheel = phone.page.getByRole('spinbutton', { name: '时' })
  await wheel.getByText(other).click()
  // The wheel takes time to turn. Confirming before it names the new hour could store the old one.
  await expect.poll(() => wheel.getAttribute('aria-valuetext')).toBe(other)
  await press(phone, '确定')
  const time = `${other}:${minute}`
  await timeOf(phone, text).getByText(time).waitFor()
  return time
}

test('an entry with photos reaches the family and is answered there, and so is what they write', async () => {
  await shareCalendar(system, mother, father)
  const [phone, relative] = [await openHome(system, { mobile: mother }), await openHome(system, { mobile: father })]
  await openSharedCalendar(relative)
  await press(phone, '键盘')
  await addPhotos(phone)
  await phone.page.getByRole('textbox').fill('#生活 今天带宝宝去公园')
  await press(phone, '发送')

  for (const each of [phone, relative]) {
    const entry = card(each, '今天带宝宝去公园')
    await entry.getByRole('button', { name: '照片 2' }).waitFor()
    // A source that begins with blob belongs to a photo whose bytes the phone has loaded. Waiting
    // for the second one means that both are there.
    await entry.locator('img[src^=blob]').nth(1).waitFor()
    await entry.getByText('测试回复').first().waitFor()
  }

  await publish(relative, '下班就来找你们')
  await card(phone, '下班就来找你们').waitFor()
  await press(relative, '返回')
  // His own calendar is still empty that day, so what he wrote went to the shared one.
  await relative.page.getByText('这一天还没有记录').waitFor()
})

test('what happens without network is there after a restart, and arrives once', async () => {
  const mobile = '13800000003'
  const [phone, tablet] = [await openHome(system, { mobile, alone: true }), await openHome(system, { mobile })]
  await publish(phone, '早上喝了牛奶')
  await publish(phone, '给外婆打了电话')
  // Both records must be on the tablet before the network goes, so that the later change and
  // deletion concern something that it already shows.
  for (const text of ['早上喝了牛奶', '给外婆打了电话']) await card(tablet, text).waitFor()

  await phone.keepApp()
  await phone.goOffline()
  const written = ['外婆来了', '一起包饺子', '宝宝睡着了']
  // Three new records, a changed time and a deletion are made offline. All of them have to be kept
  // by the phone alone until it is opened again.
  for (const text of written) {
    await publish(phone, text)
    await card(phone, text).waitFor()
  }
  const time = await move(phone, '给外婆打了电话')
  await remove(phone, '早上喝了牛奶')
  await phone.kill()
  await phone.open()
  for (const text of written) await card(phone, text).waitFor()
  await timeOf(phone, '给外婆打了电话').getByText(time).waitFor()
  // Two from before and three new ones, less the deleted one, make 4. The waits above come first,
  // since count looks only once.
  expect(await phone.page.getByRole('article').count()).toBe(4)

  await phone.goOnline()
  for (const text of written) await card(tablet, text).waitFor()
  await card(tablet, '早上喝了牛奶').waitFor({ state: 'detached' })
  await timeOf(tablet, '给外婆打了电话').getByText(time).waitFor()
  // The same 4 as on the phone. A record that was sent twice would make it 5.
  expect(await tablet.page.getByRole('article').count()).toBe(4)
})
