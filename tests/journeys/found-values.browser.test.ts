/*
 * Follows one record through its life on two phones: it is published on one, then edited, deleted
 * and replaced there, while the other one has to show the matching weight after publishing,
 * editing and replacing. The helpers find a record by its words, so after an edit the new text has
 * to be passed to them.
 */
import { test } from 'vitest'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press, publish } from './entrance.ts'

const card = ({ page }: Phone, text: string) => page.getByRole('article').filter({ hasText: text })

async function choose(phone: Phone, text: string, option: string) {
  await card(phone, text).getByText(text, { exact: true }).click({ button: 'right' })
  await phone.page.getByRole('menuitem', { name: option, exact: true }).click()
}

/** The sheet names the first and the last weight. */
async function weighs(phone: Phone, text: string, weight: string) {
  // The pattern ties the number to the label behind it, so 65.5 elsewhere in the sheet would not
  // do. The sheet must be gone before the next step, or a later search for a dialog could still
  // find it.
  await card(phone, text).getByRole('button', { name: '体重' }).click()
  const sheet = phone.page.getByRole('dialog')
  await sheet.filter({ hasText: new RegExp(`${weight}kg\\s*初始体重`) }).waitFor()
  await phone.page.keyboard.press('Escape')
  await sheet.waitFor({ state: 'detached' })
}

test('what a record weighs is known on the other phone, once, until it says otherwise or is gone', async () => {
  const system = await startSystem()
  const [phone, other] = [await openHome(system), await openHome(system)]
  const [first, next] = ['体重65.5公斤，跑步40分钟，早餐两个鸡蛋', '体重64公斤，跑步40分钟，早餐两个鸡蛋']
  await publish(phone, first)
  await weighs(other, first, '65.5')
  await card(other, first).getByRole('button', { name: '早餐' }).click()
  await other.page.getByRole('dialog').getByText('鸡蛋').first().waitFor()
  await other.page.keyboard.press('Escape')

  await choose(phone, first, '编辑')
  await phone.page.getByRole('region', { name: '内容' }).getByRole('textbox', { name: '内容' }).fill(next)
  await press(phone, '完成')
  await press(phone, '返回')
  await weighs(other, next, '64')
  await choose(phone, next, '删除')
  await press(phone, '删除')
  await card(other, next).waitFor({ state: 'detached' })
  // The new record must show its own 70, with neither 65.5 nor 64 left in that place.
  await publish(phone, '体重70公斤，早餐两个鸡蛋')
  await weighs(other, '体重70公斤，早餐两个鸡蛋', '70')
})
