import { expect, test } from 'vitest'
import { getTags } from './hash-tags.ts'

test.each([
  ['今天 #早餐 好吃 ＃早餐', ['早餐']],
  ['#a#b', ['b']],
  ['#a＃#b', ['a', 'b']],
  ['#abc,def # x', ['abc,def']],
])('tags of %s', (text, expected) => {
  expect(getTags(text)).toEqual(expected)
})
