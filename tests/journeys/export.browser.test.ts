/*
 * Takes one record through the export to a downloaded PDF and looks into the bytes of that file.
 * Afterwards another user logs in on the same phone and has to find no exports, so openExports
 * serves both.
 */
import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { startSystem } from '#tests/support/system.ts'
import { logIn, logOut, openHome, openMine, openSmsLogin, press, publish } from './entrance.ts'

test('the records of a month become a PDF with their emojis, which is found again, shown and shared, by its user alone', async () => {
  const system = await startSystem()
  const phone = await openHome(system)
  const { page } = phone
  await publish(phone, '第一次自己走路👣')
  await page.getByRole('article').filter({ hasText: '第一次自己走路' }).waitFor()
  const openExports = async () => {
    await openMine(phone, '数据管理')
    await page.getByRole('button', { name: /^导出 PDF/ }).click()
  }
  await openExports()
  await page.getByRole('tab', { name: '创建导出' }).click()
  for (const name of ['应用筛选', '下一步', '导出PDF', '关闭', '查看']) await press(phone, name)
  await page.getByRole('img', { name: '第 2 页' }).waitFor()
  // The wait for the download starts before the press that sets it off, so that a quick one isn't
  // missed.
  const download = page.waitForEvent('download')
  await press(phone, '分享')
  const file = await download
  expect(file.suggestedFilename()).toMatch(/^我的日常记录_叶叶手记_\d{8}_\d{6}\.pdf$/)
  // latin1 turns each byte into one character, so the binary file can be searched as text without
  // loss.
  const pdf = await readFile(await file.path(), 'latin1')
  expect(pdf).toMatch(/^%PDF-/)
  expect(pdf).toContain('NotoSansSC')
  // The logo and the emoji, each with what of it can be seen through.
  expect(pdf.match(/\/Subtype \/Image/g)).toHaveLength(4)

  // Three steps back lead from the shown PDF to where 我的 can be pressed, which logOut needs.
  for (let step = 0; step < 3; step++) await press(phone, '返回')
  await logOut(phone)
  await openSmsLogin(phone)
  await logIn(phone, system, '13800000002')
  await openExports()
  await page.getByText('没有找到导出的文件').waitFor()
})
