/*
 * Checks which kind of icon `readIcon` makes of a text, one text a row.
 */
import { expect, test } from 'vitest'
import { readIcon } from './icon-text.ts'

// The joined family emoji must match before the initials do, which would cut it after two code
// points. '0xnone' becomes NaN, which fails the range comparison.
test.each([
  ['https://x/a.SVG?b', { kind: 'svg', source: 'https://x/a.SVG?b' }],
  ['@小明和', { kind: 'initials', text: '小明' }],
  ['@👨‍👩‍👧', { kind: 'text', text: '👨‍👩‍👧' }],
  ['@a', { kind: 'text', text: '@a' }],
  ['#2196F3', { kind: 'swatch', color: 0xff2196f3 }],
  ['0xe88a', { kind: 'glyph', codePoint: 0xe88a }],
  ['59530', { kind: 'glyph', codePoint: 59530 }],
  ['0xnone', { kind: 'none' }],
  ['🍼', { kind: 'text', text: '🍼' }],
])('icon %s', (text, expected) => {
  expect(readIcon(text)).toEqual(expected)
})
