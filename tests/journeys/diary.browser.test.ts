/*
 * Writes on one page of the diary from two devices of the same user and checks that words, bold
 * type and photo end up on both. Both open the page before anything is written, so the tablet has
 * to take in changes while it shows the page. The phone stores by being paused, the tablet by its
 * button.
 */
import { expect, test } from 'vitest'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

const page = (phone: Phone) => phone.page.locator('.words .lines')
const photo = (phone: Phone) => page(phone).getByRole('img', { name: '图片' })

async function openDiary(phone: Phone) {
  await press(phone, '写日记')
  await page(phone).waitFor()
}

async function write(phone: Phone, text: string) {
  // The click only brings the focus; the key then moves the caret to the end, so the text is added
  // to what is there.
  await page(phone).locator('p').first().click({ position: { x: 2, y: 2 } })
  await phone.page.keyboard.press('ControlOrMeta+End')
  await phone.page.keyboard.insertText(text)
}

async function addPhoto(phone: Phone) {
  await press(phone, '添加图片')
  await press(phone, '暂不授权')
  // The wait begins before the press that opens the chooser, or the event could pass unheard.
  const chooser = phone.page.waitForEvent('filechooser')
  await press(phone, '点击设置可访问的资源')
  await (await chooser).setFiles('app/platform/testing/beach.jpg')
  await phone.page.getByRole('checkbox').first().click()
  await press(phone, '确认 (1/50)')
}

test('a page of the diary is stored when its writer turns away, and holds what is written on the other phone', async () => {
  const system = await startSystem()
  const [phone, tablet] = [await openHome(system, { alone: true }), await openHome(system)]
  for (const each of [tablet, phone]) await openDiary(each)
  await write(phone, '外婆家的枇杷熟了')
  await press(phone, '格式')
  await press(phone, '粗体')
  // Typed without write(), whose click would move the caret away from where bold was just switched
  // on.
  await phone.page.keyboard.insertText('，小满够到了')
  await press(phone, '关闭')
  await addPhoto(phone)
  await photo(phone).waitFor()
  await phone.page.evaluate('phone.lifecycle.set("paused")')
  // The photo on the tablet shows that the page has been stored, so the phone may now be killed.
  await photo(tablet).waitFor()
  await phone.kill()

  await write(tablet, '爸爸做了牛腩')
  await press(tablet, '完成')
  await phone.open()
  await openDiary(phone)
  for (const each of [tablet, phone]) {
    await page(each).getByText('爸爸做了牛腩').waitFor()
    // The exact text shows that bold neither spread to the words before it nor was lost on the
    // way.
    expect(await page(each).locator('.bold').first().innerText()).toBe('，小满够到了')
    await photo(each).waitFor()
  }
})
