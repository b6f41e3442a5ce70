/*
 * Walks through the tag sheet in a browser: three records are written under two tags, one is
 * deleted inside the sheet, and the other tag is opened from its record. Cards and count must
 * follow the deletion while the sheet stays open.
 */
import { expect, test } from 'vitest'
import { openHome, press } from '#tests/journeys/entrance.ts'
import { atRest } from '#tests/support/at-rest.ts'
import { openMenuOf } from '#tests/support/finger.ts'
import { startSystem } from '#tests/support/system.ts'

test('a tag opens all that is under it, and what is deleted there is gone at once', async () => {
  const phone = await openHome(await startSystem())
  const { page } = phone
  await press(phone, '键盘')
  for (const text of ['绿萝又冒了新叶子 #生活', '修好了台灯 #生活', '一只橘猫 #路上']) {
    await page.getByRole('textbox').fill(text)
    await press(phone, '发送')
  }

  const sheet = page.getByRole('dialog')
  await page.getByRole('button', { name: '生活' }).first().click()
  await sheet.getByText('修好了台灯').waitFor()
  // Two of the three texts carry this tag; after the deletion below the same image must say 1.
  await sheet.getByRole('img', { name: '，2条记录' }).waitFor()
  await openMenuOf(sheet.getByText('绿萝'))
  await page.getByRole('menuitem', { name: '删除' }).click()
  await press(phone, '删除')
  await page.getByText('确定删除吗？').waitFor({ state: 'detached' })
  await sheet.getByRole('img', { name: '，1条记录' }).waitFor()
  expect(await sheet.getByRole('article').allTextContents()).toEqual([expect.stringContaining('修好了台灯')])

  await page.goBack()
  await sheet.waitFor({ state: 'detached' })
  await page.getByRole('button', { name: '#路上' }).click()
  await sheet.getByText('一只橘猫').waitFor()
  expect(await sheet.getByText('热力图').count()).toBe(0)
  await sheet.getByRole('button', { name: '#路上' }).click()
  // A second sheet would need a moment to appear, so the page comes to rest before the dialogs are
  // counted.
  await atRest(page)
  expect(await sheet.count()).toBe(1)
})
