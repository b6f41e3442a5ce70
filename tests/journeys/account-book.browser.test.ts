import { expect, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press, publish } from './entrance.ts'

async function openBook(phone: Phone) {
  await press(phone, '光阴')
  await phone.page.getByRole('tab', { name: '记账' }).click()
}

const shows = (phone: Phone, ...texts: string[]) =>
  Promise.all(texts.map((text) => phone.page.getByText(text, { exact: true }).first().waitFor()))

test('what is written down as spent and received stands in the book of both phones, and is corrected there', async () => {
  const system = await startSystem()
  const [phone, other] = [await openHome(system), await openHome(system)]
  await openBook(other)
  await shows(other, 'Hello，开启美好记账生活')
  for (const text of ['星巴克拿铁 38元', '今天和闺蜜逛街花了280', '生日红包 520元']) await publish(phone, text)
  await openBook(phone)
  for (const each of [phone, other]) await shows(each, '+520.00', '-280.00', '-38.00', '¥202.00')

  await phone.page.getByRole('button', { name: '星巴克' }).click()
  await phone.page.getByLabel('金额').fill('36')
  await press(phone, '保存修改')
  await atRest(other.page)
  await other.page.getByRole('button', { name: '逛街' }).click({ button: 'right' })
  await other.page.getByRole('menuitem', { name: '删除' }).click()
  await press(other, '确定删除')
  for (const each of [phone, other]) {
    await shows(each, '-36.00', '¥484.00')
    await expect.poll(() => each.page.locator('.entry').count()).toBe(2)
  }
})
