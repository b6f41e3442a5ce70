/*
 * Walks through a record's page in a real browser, from publishing on the home page to editing,
 * pinning, deleting and adding a note. Steps wait for what the user would see, such as a button's
 * changed name.
 */
import { expect, test } from 'vitest'
import { openHome, press, publish } from '#tests/journeys/entrance.ts'
import { startSystem } from '#tests/support/system.ts'

test('a record is edited, pinned and deleted on its page', async () => {
  const phone = await openHome(await startSystem())
  const { page } = phone
  const card = (text: string) => page.getByRole('article').filter({ hasText: text })
  const content = page.getByRole('region', { name: '内容' })
  const field = content.getByRole('textbox', { name: '内容' })
  // The exact name matters: 置顶 is also part of 取消置顶.
  const choose = async (entry: string) => {
    await press(phone, '更多')
    await page.getByRole('menuitem', { name: entry, exact: true }).click()
  }
  const pin = (name: string) => page.getByRole('button', { name, exact: true })
  await publish(phone, '去海边')
  await card('去海边').getByText('去海边').click()

  await choose('编辑')
  // The menu has to put the focus into the text, or there is nothing to fill.
  await content.locator(':focus').fill('去山里')
  await press(phone, '取消')
  // A tap on the text opens the editor as well; it must show the stored words, not the cancelled
  // ones.
  await content.getByText('去海边').click()
  expect(await field.inputValue()).toBe('去海边')
  await field.fill('去海边看日出')
  await press(phone, '完成')
  await press(phone, '置顶')
  await pin('取消置顶').waitFor()
  await press(phone, '返回')
  await card('去海边看日出').click()

  await choose('取消置顶')
  await pin('置顶').waitFor()
  await choose('删除')
  // The second 删除 answers the confirmation.
  await press(phone, '删除')
  await page.getByText('这一天还没有记录').waitFor()
})

test('under a long text a new follow-up note comes into view', async () => {
  const phone = await openHome(await startSystem())
  const { page } = phone
  // Sixty lines make the record taller than the screen, so the note begins out of view.
  await publish(phone, '种番茄\n'.repeat(60))
  // Taps near the top, as the middle of so tall a card may lie off the screen.
  await page.getByRole('article').click({ position: { x: 60, y: 20 } })
  await page.getByRole('region', { name: '写续写小记' }).getByRole('textbox').fill('发芽了')
  await press(phone, '完成')
  const note = page.getByRole('article').filter({ hasText: '发芽了' }).last()
  // Polled, since scrolling takes time. With the check of the top below, the whole note must be
  // visible.
  await expect.poll(() => note.evaluate((element) => element.getBoundingClientRect().bottom < innerHeight)).toBe(true)
  expect(await note.evaluate((element) => element.getBoundingClientRect().top)).toBeGreaterThan(0)
})
