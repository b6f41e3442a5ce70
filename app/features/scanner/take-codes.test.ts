import { expect, test } from 'vitest'
import { notices } from '#app/kit/feedback/snackbar.ts'
import { takeCodes } from './take-codes.ts'

test.each(['https://family.example', 'constructor-1', 'qr_login', '3-', '1-2-3'])('%s says nothing to the app', async (text) => {
  notices.length = 0
  await takeCodes([text], {}, () => {})
  expect(notices.map(({ message }) => message)).toEqual(['无法识别扫描内容'])
})
