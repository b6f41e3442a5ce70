/*
 * Two phones create the same list separately, one of them offline, and must end up with a single
 * list holding both tasks. The small helpers work through the visible page and wait for their
 * result, so each next step starts from a settled screen. After the reconnect, everything is
 * compared on both phones.
 */
import { expect, test } from 'vitest'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press, publish } from './entrance.ts'

async function addTask({ page }: Phone, title: string) {
  await page.getByRole('button', { name: '添加任务' }).click()
  await page.getByLabel('我想...').fill(title)
  await page.keyboard.press('Enter')
  await page.getByRole('article').filter({ hasText: title }).waitFor()
}

async function addList(phone: Phone, name: string) {
  await press(phone, '列表')
  await press(phone, '新建列表')
  await phone.page.getByLabel('请输入列表标题').fill(name)
  await press(phone, '创建列表')
  await phone.page.getByRole('heading', { name }).waitFor()
}

/**
 * The name begins with '完成' whether or not the box is ticked, so finished tasks count as well.
 */
const countTasks = ({ page }: Phone) => page.getByRole('checkbox', { name: /^完成/ }).count()

test('a list that two phones make without network, and a label of its name, become one; a tick shows at once', async () => {
  const system = await startSystem()
  const phones = [await openHome(system), await openHome(system)] as const
  const [first, second] = phones
  await second.keepApp()
  await second.goOffline()
  // The entry carries the label '#购物', the same name that both lists get below, so three sources
  // have to fall together.
  await publish(first, '牛奶喝完了 #购物 ')
  for (const phone of phones) await phone.page.evaluate(`void phone.pages.toNamed('/home/pelloqTask')`)
  await addList(second, '购物')
  await addTask(second, '给外婆买膏药')
  await addList(first, '购物')
  await addTask(first, '牛奶两箱')
  await second.goOnline()
  // Each phone added one task of its own, so a count of 2 is reached only once the other phone's
  // task has arrived.
  for (const phone of phones) await expect.poll(() => countTasks(phone)).toBe(2)

  await first.page.getByRole('checkbox', { name: '完成 给外婆买膏药' }).click()
  await second.page.getByRole('checkbox', { name: '完成 给外婆买膏药', checked: true }).waitFor()
  for (const phone of phones) {
    await press(phone, '列表')
    // The array has a single element: a second list or a separate label whose button starts with
    // '购物' would fail here.
    await expect.poll(() => phone.page.getByRole('button', { name: /^购物/ }).allInnerTexts()).toEqual(['购物\n2'])
  }
})
