/*
 * Numbers found in written entries open as sheets, and a target set on one phone must reach the
 * sheet that is open on the other. The entries are published from one phone, after which both keep
 * the same sheet open while the target is set and cleared from different sides.
 */
import { expect, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press, publish } from './entrance.ts'

/**
 * The last dialog is the topmost one when several are in the document.
 */
const sheet = ({ page }: Phone) => page.getByRole('dialog').last()

/** What the sheet of a number says: where it began, where it is, and where it shall be. */
async function openNumber(phone: Phone, name: string) {
  await phone.page.getByRole('button', { name, exact: true }).first().click()
  await sheet(phone).getByRole('img').first().waitFor()
}

async function setTarget(phone: Phone, target: string) {
  await phone.page.getByRole('button', { name: /目标体重/ }).click()
  await phone.page.getByLabel('设置体重目标值').last().fill(target)
  await press(phone, '确定')
}

test('what words say in numbers opens under the answer, and has the same target on both phones', async () => {
  const system = await startSystem()
  const [phone, other] = [await openHome(system), await openHome(system)]
  await publish(phone, '体重66公斤，早餐两个鸡蛋')
  await publish(phone, '体重65.5公斤，跑步40分钟')
  await press(other, '早餐')
  await sheet(other).getByText('鸡蛋').waitFor()
  // Going back closes the sheet, and the page has to come to rest before the next one is opened.
  await other.page.goBack()
  await atRest(other.page)

  for (const each of [phone, other]) await openNumber(each, '体重')
  await setTarget(phone, '60')
  // The newest weight is 65.5 and the target 60, so 65.5 - 60 gives the 5.5kg on both sheets.
  for (const each of [phone, other]) await sheet(each).getByText('已超越目标5.5kg').waitFor()
  // An empty field takes the target away, here from the phone that did not set it.
  await setTarget(other, '')
  for (const each of [phone, other]) {
    await sheet(each).getByText('已超越目标').waitFor({ state: 'detached' })
    await expect.poll(() => sheet(each).getByText('65.50kg').count()).toBe(1)
  }
})
