/*
 * Checks `breakLines` on one mixed line, with eight characters as the limit instead of measured
 * pixels.
 */
import { expect, test } from 'vitest'
import { breakLines } from './draw-invitation.ts'

test('no line begins with a closing sign, and no number is torn apart', () => {
  const fits = (line: string) => line.length <= 8
  expect(breakLines('加入【欧阳小满】，打开 App 输入 12-3456', fits)).toEqual(['加入【欧阳小', '满】，打开 ', 'App 输入 ', '12-3456'])
})
