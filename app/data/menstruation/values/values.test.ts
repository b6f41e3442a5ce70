/*
 * Checks how a stored value reads as text and as a number, how a duration splits into display
 * parts, and what a text style falls back to.
 */
import { expect, test } from 'vitest'
import { VoiceContextAttribute } from '../voice-context-attribute.ts'
import { SharedValueModel } from './shared-value-model.ts'

// A number with a fraction gets two decimals, while the text '65.5' stays as written. An all-zero
// duration reads '0', and one that can't be parsed gives no text.
test.each([
  [{ val: 65.5 }, '65.50', 65.5],
  [{ val: 65 }, '65', 65],
  [{ val: '65.5' }, '65.5', 65.5],
  [{ val: [{ text: '两次' }] }, '两次', undefined],
  [{ val: ['a', { b: true }] }, '[a, {b: true}]', undefined],
  [{ val: '0y0m0d1h40min0s', val_type: 'qn_duration' }, '1小时40分钟', undefined],
  [{ val: '0y0m0d0h0min0s', val_type: 'qn_duration' }, '0', undefined],
  [{ val: 'soon', val_type: 'qn_duration' }, undefined, undefined],
])('the value %j reads as %s', (json, text, number) => {
  const value = SharedValueModel.fromJson(json)
  expect([value.getValue(), value.getValueDouble()]).toEqual([text, number])
})

// 13 months are 390 days, so 365 make a year and 25 are left; zero units are dropped.
test.each([
  ['0y13m0d0h0min0s', ['1', '年', '25', '日']],
  ['0y0m0d1h30min0s', ['1', '小时', '30', '分钟']],
  ['0y0m0d0h0min0s', []],
])('%s is shown as %j', (val, parts) => {
  expect(SharedValueModel.fromJson({ val, val_type: 'qn_duration' }).getDuration()).toEqual(parts)
})

// A missing weight counts as 3, and (3 + 1) * 100 is 400. The alpha FF moves from the front to the
// end.
test('a style without a weight keeps the usual one', () => {
  expect(VoiceContextAttribute.of({ color: '0xFF112233' }).toTextStyle()).toEqual({
    fontWeight: 400,
    color: '#112233FF',
  })
})
