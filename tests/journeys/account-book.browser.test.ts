import { expect, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press, publish } from './entrance.ts'

async function openBook(phone: Phone) {
  await press(phone, '光阴')
  await phone.page.getByRole('tab', { name: '记账' }).click()
  // The tab that was left also shows these words, until it is gone.
  await atRest(phone.page)
}

const shows = (phone: Phone, ...texts: string[]) =>
  Promise.all(texts.map((text) => phone.page.getByText(text, { exact: true }).first().waitFor()))

async function addBudget(phone: Phone, category: string, amount: string) {
  await press(phone, '添加新预算明细')
  await phone.page.getByRole('radio', { name: category }).click()
  await phone.page.getByLabel('预算金额').fill(amount)
  await press(phone, '添加')
}

test('what is written down as spent and received stands in the book of both phones, and is corrected and budgeted there', async () => {
  const system = await startSystem()
  const [phone, other] = [await openHome(system), await openHome(system)]
  await openBook(other)
  await shows(other, 'Hello，开启美好记账生活')
  for (const text of ['星巴克拿铁 38元', '今天和闺蜜逛街花了280', '生日红包 520元']) await publish(phone, text)
  await card(phone, '逛街').getByRole('button', { name: '花费' }).click()
  for (const each of [phone, other]) {
    await shows(each, '+520.00', '-280.00', '-38.00', '¥202.00')
    await atRest(each.page)
  }
  await phone.page.getByRole('button', { name: '星巴克' }).click()
  await phone.page.getByLabel('金额').fill('36')
  await press(phone, '保存修改')
  await other.page.getByRole('button', { name: '逛街' }).click({ button: 'right' })
  await other.page.getByRole('menuitem', { name: '删除' }).click()
  await press(other, '确定删除')
  for (const each of [phone, other]) {
    await shows(each, '-36.00', '¥484.00')
    await expect.poll(() => each.page.locator('.entry').count()).toBe(2)
  }

  for (const each of [phone, other]) await press(each, '点击开始设置本月预算吧')
  await addBudget(phone, '餐饮', '100')
  await addBudget(other, '交通', '50')
  for (const each of [phone, other]) await shows(each, '¥100', '¥50')
  await press(phone, '完成')
  await shows(phone, '24%', '¥114.00')
  await press(phone, '收支分析')
  await shows(phone, '¥520.00', '¥36.00', '100.0%')
})

const card = ({ page }: Phone, text: string) => page.getByRole('article').filter({ hasText: text })

async function choose(phone: Phone, text: string, option: string) {
  await card(phone, text).getByText(text, { exact: true }).click({ button: 'right' })
  await phone.page.getByRole('menuitem', { name: option, exact: true }).click()
}

async function rewrite(phone: Phone, text: string, next: string) {
  await choose(phone, text, '编辑')
  await phone.page.getByRole('region', { name: '内容' }).getByRole('textbox', { name: '内容' }).fill(next)
  await press(phone, '完成')
  await press(phone, '返回')
  await card(phone, next).waitFor()
}

async function remove(phone: Phone, text: string) {
  await choose(phone, text, '删除')
  await press(phone, '删除')
  await card(phone, text).waitFor({ state: 'detached' })
}

/** What the book holds, the newest first. */
const holds = ({ page }: Phone, ...amounts: string[]) =>
  expect.poll(() => page.locator('.entry').getByText(/^[+-][\d.]+$/).allTextContents()).toEqual(amounts)

test('a record that is read again leaves the book as the family has corrected it', async () => {
  const system = await startSystem()
  const [phone, other] = [await openHome(system), await openHome(system)]
  await publish(phone, '咖啡38元，蛋糕20元')
  for (const each of [phone, other]) {
    await openBook(each)
    await shows(each, '-38.00', '-20.00')
  }
  await phone.page.getByRole('button', { name: '咖啡' }).click()
  await phone.page.getByLabel('金额').fill('36')
  await press(phone, '保存修改')
  await other.page.getByRole('button', { name: '蛋糕' }).click({ button: 'right' })
  await other.page.getByRole('menuitem', { name: '删除' }).click()
  await press(other, '确定删除')
  for (const each of [phone, other]) await holds(each, '-36.00')

  await press(phone, '记录')
  await card(phone, '咖啡').getByText('咖啡38元，蛋糕20元', { exact: true }).click()
  await phone.page.getByRole('region', { name: '写续写小记' }).getByRole('textbox').fill('其实花了50元')
  await press(phone, '完成')
  await press(phone, '返回')
  await publish(phone, '茶5元')
  await openBook(phone)
  for (const each of [phone, other]) await holds(each, '-5.00', '-36.00')
})

test('of an edit and a deletion without network the later stands, for the record and its entries', async () => {
  const system = await startSystem()
  const [phone, other] = [await openHome(system), await openHome(system)]
  await phone.keepApp()
  await phone.goOffline()
  await publish(phone, '午饭30元')
  await phone.goOnline()
  await card(other, '午饭30元').waitFor()
  await phone.goOffline()
  await remove(other, '午饭30元')
  await rewrite(phone, '午饭30元', '午饭35元')
  await phone.goOnline()
  await card(other, '午饭35元').waitFor()
  for (const each of [phone, other]) {
    await openBook(each)
    await holds(each, '-35.00')
  }
  for (const each of [phone, other]) await press(each, '记录')
  await phone.goOffline()
  await rewrite(phone, '午饭35元', '午饭40元')
  await remove(other, '午饭35元')
  await phone.goOnline()
  await card(phone, '午饭40元').waitFor({ state: 'detached' })
  for (const each of [phone, other]) {
    await openBook(each)
    await holds(each)
  }
})
