/*
 * Checks how query text becomes typed, nested settings.
 */
import { expect, test } from 'vitest'
import { toUrlParams } from './url-params.ts'

// 9007199254740993 is beyond the safe integers and stays text; so does a list with an empty part.
test.each([
  [
    'w=10&h=2.5&on=TRUE&ids=1,2.5,3&name=a+b&=x&w=11',
    { w: 11, h: 2.5, on: true, ids: [1, 2.5, 3], name: 'a b' },
  ],
  ['https://x.cn/p?x.y=1&x.z=2&flag#top?no=1', { x: { y: 1, z: 2 }, flag: '' }],
  ['/page?v=1,,2&id=9007199254740993', { v: '1,,2', id: '9007199254740993' }],
  ['a=1&a.b=2', { a: { b: 2 } }],
  ['http://[bad?a=1', {}],
  ['', {}],
])('settings in %j', (text, expected) => {
  expect(toUrlParams(text)).toEqual(expected)
})
