/*
 * Checks that formats turn into classes, styles and link attributes only where their values are
 * understood.
 */
import { expect, test } from 'vitest'
import { lineLook, textLook } from './looks.ts'

// Stored colours have their opacity in front and CSS wants it at the end, so #FFE91E63 is drawn as
// #E91E63FF.
test.each([
  [{ color: '#FFE91E63', background: 'red', bold: true }, { class: 'bold', style: 'color: #E91E63FF; background-color: red' }],
  [{ color: 'red; position: fixed', size: '4000', bold: true }, { class: 'bold', style: '' }],
  [{ background: ['url(https://elsewhere.example)'], link: ' javascript:alert(1)' }, { class: '', style: '' }],
  [{ link: 'tel:10086' }, { class: 'link', style: '', href: 'tel:10086', target: '_blank', rel: 'noopener noreferrer' }],
])('of the formats %j only what the app knows is drawn', (formats, look) => expect(textLook(formats)).toEqual(look))

test('a line is set in by steps, and never out of sight', () => {
  // The header is no number and adds no class, while the indent of 900 stops at 8.
  expect(lineLook({ list: 'ordered', indent: 900, header: 'x" onclick="' })).toEqual({ class: 'item ordered', style: '--depth: 8' })
})
