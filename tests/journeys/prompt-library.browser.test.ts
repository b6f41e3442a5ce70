/*
 * Turns a filled-in form into a question, continues the conversation with a second one whose
 * answer gets lost, and opens the whole talk again from the list. At the end both questions and
 * both answers must be there in their order.
 */
import { expect, test } from 'vitest'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

test('what is filled in becomes a question; the conversation goes on, also after a lost answer, and is found again', async () => {
  const system = await startSystem()
  const phone = await openHome(system)
  const { page } = phone
  const tap = (text: string) => page.getByText(text, { exact: true }).last().click()
  const answers = page.getByText('（测试回复）')
  const earlierTalk = page.locator('li button', { hasText: '今天吃什么 食材' })

  await page.evaluate(`void phone.pages.toNamed('/home/chat-prompt')`)
  await tap('今天吃什么')
  // The form stays: something is missing.
  await press(phone, '提交')
  await page.getByLabel('食材').fill('豆腐和青菜')
  await press(phone, '提交')
  await answers.waitFor()
  // The page below asks for the list of conversations anew.
  await earlierTalk.waitFor({ state: 'attached' })

  await tap('提示词')
  await tap('随便问问')
  await page.getByLabel('请输入你的第一个问题？').fill('豆腐能放几天？')
  // The order matters: the request must have left before the network goes, and the server goes on
  // only after that. So the question is sent, but its answer finds no connection.
  const question = page.waitForRequest(/create_chat_session/)
  const goOn = system.freeze()
  await press(phone, '提交')
  await question
  await phone.goOffline()
  goOn()
  const again = page.getByText('没有得到回答')
  await again.waitFor()
  // Nothing may look as if an answer were still being written.
  expect(await page.getByRole('status', { name: '正在输入' }).count()).toBe(0)
  await phone.goOnline()
  await again.click()
  await answers.nth(1).waitFor()

  await press(phone, '返回')
  await answers.first().waitFor({ state: 'detached' })
  await earlierTalk.click()
  await answers.nth(1).waitFor()
  // [^]* also runs over line breaks, which lie between the entries of the list.
  expect(await page.getByRole('list').last().innerText()).toMatch(/豆腐和青菜[^]*（测试回复）[^]*豆腐能放几天？[^]*（测试回复）/)
  // Asking again must not write the question down twice.
  expect(await page.getByText('豆腐能放几天？', { exact: true }).count()).toBe(1)
})
