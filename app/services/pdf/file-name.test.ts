/*
 * Checks that titles become storable file names, with the time behind them.
 */
import { expect, test } from 'vitest'
import { fileNameOf } from './file-name.ts'

// The family takes 18 bytes, so eleven make 198 and a twelfth would exceed 200.
test.each([
  ['我的日常记录', '我的日常记录'],
  ['', ''],
  ['../2026/07: "海边"?\n', '2026 07 海边'],
  ['\u202efdp.小满', 'fdp.小满'],
  ['👨‍👩‍👧'.repeat(20), '👨‍👩‍👧'.repeat(11)],
])('a document called %j gets a name that every device can store', (title, name) => {
  expect(fileNameOf(title, '2027-01-02 03:04:05.678901')).toBe(`${name}_叶叶手记_20270102_030405.pdf`)
})
