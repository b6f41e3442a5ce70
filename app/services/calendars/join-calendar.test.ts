/*
 * Tries both readers of invitations: the lenient one for typed or pasted text and the strict one
 * for scanned codes.
 */
import { expect, test } from 'vitest'
import { findInvitation, readInvitation } from './join-calendar.ts'

// The pattern with a dash passes over 2027-01-02, since four digits must follow the dash. Rows
// with blanks alone, such as 3 3043, need the second pattern.
test.each([
  ['3-3043', '3-3043'],
  ['3—3043', '3-3043'],
  ['３-３０４３', '3-3043'],
  ['邀请码：3-3043', '3-3043'],
  ['3 3043', '3-3043'],
  ['3263 - 3043 1234', '3263-30431234'],
  ['3263 3043 1234', '3263-30431234'],
  ['3263-3043-1234', '3263-30431234'],
  ['妈妈 2027-01-02 09:30 3263-3043 1234，13800000001', '3263-30431234'],
  ['1. 下载成功后，打开 App 输入\n邀请码：3263-30431234', '3263-30431234'],
  ['3043', undefined],
  ['小满', undefined],
])('%s, as it is typed, means %s', (typed, meant) => {
  const { calendarId, code } = findInvitation(typed) ?? {}
  expect(code && `${calendarId}-${code}`).toBe(meant)
})

test('a scanned code is an invitation only as it was drawn', () => {
  expect(['3-3043', '3—3043', '3 3043', 'No. 3-3043'].map((text) => readInvitation(text) !== undefined)).toEqual([true, false, false, false])
})
