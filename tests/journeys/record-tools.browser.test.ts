/*
 * Leads a new user through the choice of tools, with the app killed on the way and no network from
 * the middle on. What was ticked must survive the first restart, and after the second one the
 * tools open at once without the questions. Then their order is changed by dragging, and the new
 * order must show on the page.
 */
import { expect, test } from 'vitest'
import { atRest } from '#tests/support/at-rest.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

async function openTools(phone: Phone) {
  await press(phone, '我的')
  await press(phone, '记录工具')
}

/**
 * The name only has to begin like this, as more words may follow in the button.
 */
const tool = ({ page }: Phone, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) }).last()

test('who comes first is led to his tools once, also without network, and puts them in his order', async () => {
  const phone = await openHome(await startSystem(), { alone: true })
  const { page } = phone
  await openTools(phone)
  // Nothing is ticked yet, so going on leads to a hint instead of the next question.
  await press(phone, '下一步')
  await page.getByText('您还没有选择任何记录项目哦~').waitFor()
  await page.goBack()
  for (const name of ['日常打卡', '任务']) await page.getByRole('checkbox', { name: new RegExp(`^${name}`) }).click()
  await phone.keepApp()
  await phone.goOffline()

  await phone.kill()
  await phone.open()
  await openTools(phone)
  await press(phone, '下一步')
  // Going back and on again must not lose the choice, although nothing can be asked of the server.
  await phone.page.goBack()
  await press(phone, '下一步')
  await press(phone, '自己使用')
  await press(phone, '下一步')
  await phone.page.getByRole('button', { name: '所有工具' }).waitFor()

  await phone.kill()
  await phone.open()
  await openTools(phone)
  await press(phone, '所有工具')
  await press(phone, '编辑')
  // The second handle is dragged to the first, which puts 任务 before 日常打卡.
  await phone.page.locator('.handle').nth(1).dragTo(phone.page.locator('.handle').first())
  await press(phone, '完成')
  await press(phone, '返回')
  await atRest(phone.page)
  // Measured after the page has come to rest, as positions taken during the change of pages would
  // not be comparable. A smaller x means further to the left.
  const [first, second] = [await tool(phone, '任务').boundingBox(), await tool(phone, '日常打卡').boundingBox()]
  expect(first!.x).toBeLessThan(second!.x)
})
