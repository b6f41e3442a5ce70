/*
 * Checks that colour texts are read into 32-bit numbers, and that these are written, faded and
 * blended. Theme names resolve through a lookup shared by the module, so it is emptied after each
 * test.
 */
import { afterEach, expect, test } from 'vitest'
import { getColor, setThemeColors, toAlpha, toCss, toHex, toVisualAlpha } from './colors.ts'

afterEach(() => setThemeColors(() => undefined))

test.each([
  ['#FF2196F3', 0xff2196f3],
  ['#002196F3', 0x002196f3],
  ['#2196f3', 0xff2196f3],
  ['2196F3', 0xff2196f3],
  ['#f0a', 0xffff00aa],
  ['0x80FFFFFF', 0x80ffffff],
  ['~primaryColor', 0xff112233],
  ['~unknown', undefined],
  ['~', undefined],
  ['', undefined],
  ['#GG0000', undefined],
  ['blue', undefined],
  [null, undefined],
])('colour %j', (text, expected) => {
  setThemeColors((name) => (name === 'primaryColor' ? 0xff112233 : undefined))
  expect(getColor(text)).toBe(expected)
})

test('colours are written, faded and blended', () => {
  expect(toHex(0x00ff0000)).toBe('#00FF0000')
  expect(toCss(0x80ff0001)).toBe('#FF000180')
  expect(toAlpha(0xff336699, 0.5)).toBe(0x80336699)
  // Black at 0.2 gives 255 - 255 * 0.2 = 204, which is cc, in each channel; alpha stays full.
  expect(toVisualAlpha(0xff000000, 0.2)).toBe(0xffcccccc)
})
