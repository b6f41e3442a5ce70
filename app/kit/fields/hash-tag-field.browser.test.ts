import type { CDPSession, Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { openModule } from '#tests/support/modules.ts'

let page: Page
let keypad: CDPSession

beforeAll(async () => {
  const { phone, module } = await openModule<typeof import('#app/features/samples/testing/open.ts')>(
    '/app/features/samples/testing/open.ts',
  )
  page = phone.page
  keypad = await page.context().newCDPSession(page)
  await module.open('pickers/HashTagField')
})

const compose = (text: string) =>
  keypad.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })

test('tags are coloured while an input method composes, and a chosen one takes the place of what it composed', async () => {
  const field = page.getByRole('textbox', { name: '今天过得怎么样？' })
  const tags = page.locator('.field').first().locator('.tag')
  await field.click()
  await page.keyboard.type('今天 #')
  for (const text of ['z', "zao'c", '早']) await compose(text)
  await expect.poll(() => tags.allTextContents()).toEqual(['#早'])
  await keypad.send('Input.insertText', { text: '早饭' })
  expect(await field.inputValue()).toBe('今天 #早饭')

  await page.keyboard.type(' 和 #')
  await compose('fang')
  await page.getByRole('button', { name: '放风筝' }).click()
  await page.keyboard.type('好玩')
  expect(await field.inputValue()).toBe('今天 #早饭 和 #放风筝 好玩')
  await expect.poll(() => tags.allTextContents()).toEqual(['#早饭', '#放风筝'])
})

test('what is typed lies exactly below what shows, also in a field with padding', async () => {
  const field = page.getByRole('textbox', { name: '写点什么' })
  await field.fill('今天和外婆一起去了公园。'.repeat(30))
  const heights = await field.evaluate((typed) => [typed.scrollHeight, typed.nextElementSibling!.scrollHeight])
  expect(heights[0]).toBe(heights[1])
})
