import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press, publish } from './entrance.ts'

test('a record becomes a PDF file with a Chinese font and its emojis', async () => {
  const phone = await openHome(await startSystem())
  await publish(phone, '第一次自己走路👣')
  await phone.page.getByRole('article').filter({ hasText: '第一次自己走路' }).waitFor()
  // No page leads there yet.
  await phone.page.evaluate('void phone.pages.toNamed("/samples")')
  await press(phone, 'PdfExport')
  const download = phone.page.waitForEvent('download')
  await press(phone, '导出三条记录')
  const file = await download
  expect(file.suggestedFilename()).toMatch(/^我的日常记录_叶叶手记_\d{8}_\d{6}\.pdf$/)
  const pdf = await readFile(await file.path(), 'latin1')
  expect(pdf).toMatch(/^%PDF-/)
  expect(pdf).toContain('NotoSansSC')
  // The logo and the emoji, each with what of it can be seen through.
  expect(pdf.match(/\/Subtype \/Image/g)).toHaveLength(4)
})
