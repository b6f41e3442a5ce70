/*
 * Tries the writing help and the questions about one's own records on one phone that both tests
 * share. The first leaves its text unsent; the second publishes a record, asks about it, and then
 * finds it by a word while offline.
 */
import { beforeAll, expect, test } from 'vitest'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press, publish } from './entrance.ts'

let phone: Phone

// The void drops the phone as result of the hook, from which vitest would take a function as
// clean-up.
beforeAll(async () => void (phone = await openHome(await startSystem())))

test('a text stays as it is until its writer takes the suggestion', async () => {
  const { page } = phone
  await press(phone, '键盘')
  const field = page.getByRole('textbox')
  await field.fill('今天去游泳')
  await press(phone, 'AI优化')
  await page.getByRole('button', { name: '采用' }).waitFor()
  expect(await field.inputValue()).toBe('今天去游泳')
  // Typed while the suggestion waits. Taking it must replace the old words and keep these behind
  // them.
  await field.pressSequentially('，水很暖')
  await press(phone, '采用')
  expect(await field.inputValue()).toMatch(/^今天去游泳（测试润色.*），水很暖$/)
})

test('a question is answered with the days of one’s records, which are found without a network, too', async () => {
  const { page } = phone
  const question = page.getByLabel('搜索或向叶叶提问')
  await publish(phone, '今天去游泳')
  await page.getByText('（测试回复）').first().waitFor()
  await press(phone, '问叶叶')
  await press(phone, '我知道了')
  await question.fill('什么时候去游泳了？')
  await press(phone, '发送')
  await page.getByText(/\d+年\d+月\d+日：今天去游泳/).waitFor()
  await press(phone, '返回')
  // The old page has to be gone, or the label would fit two fields after the next opening.
  await question.waitFor({ state: 'detached' })

  await phone.keepApp()
  await phone.goOffline()
  await press(phone, '问叶叶')
  await question.fill('游泳')
  // Looks on the topmost page alone, since the record also stands on the home page below.
  await page.locator('.pages > .page').last().getByText('今天去游泳', { exact: true }).waitFor()
})
