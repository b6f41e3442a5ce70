/*
 * Checks that `merge` joins two JSON texts that were changed apart from one shared base. Results
 * are compared as exact text, so the order of the keys counts as well as their values.
 */
import { expect, test } from 'vitest'
import { merge } from './merge.ts'

const bottle = (amount: string, content: string, more = '') => `{"bottle":{"amount":"${amount}","content":"${content}"${more}}}`

// Each row holds a label, the base, ours, theirs and the joined text. Among the foods, ours drops
// 南瓜 and adds 苹果 while theirs adds 蛋黄; 苹果 goes behind 米粉, its neighbour in ours, which gives
// 米粉,苹果,蛋黄.
test.each([
  ['values of one object', bottle('60', '奶粉'), bottle('90', '奶粉'), bottle('60', '母乳', ',"warm":18.0'), bottle('90', '母乳', ',"warm":18.0')],
  ['an object that stands in a text', '{"a":"{\\"b\\":1,\\"c\\":1}"}', '{"a":"{\\"b\\":2,\\"c\\":1}"}', '{"a":"{\\"b\\":1}"}', '{"a":"{\\"b\\":2}"}'],
  ['the same value, of which ours stands', bottle('60', '奶粉'), bottle('90', '奶粉'), bottle('80', '母乳'), bottle('90', '母乳')],
  ['lists of names', '{"a":["x","y","z"]}', '{"a":["y","z","ours"]}', '{"a":["new","x","y"]}', '{"a":["new","y","ours"]}'],
  ['foods that stand in one text', '{"food":"南瓜,米粉"}', '{"food":"米粉,苹果"}', '{"food":"南瓜,米粉,蛋黄,"}', '{"food":"米粉,苹果,蛋黄,"}'],
  ['a time of day, which is one value', '{"a":{"hour":8,"minute":0}}', '{"a":{"hour":8,"minute":30}}', '{"a":{"hour":9,"minute":0}}', '{"a":{"hour":8,"minute":30}}'],
  ['a document, which is one value', '{"a":[{"insert":"x"}]}', '{"a":[{"insert":"ours"}]}', '{"a":[{"insert":"theirs"}]}', '{"a":[{"insert":"ours"}]}'],
  ['a value that is taken away, and one that is new', '{"a":1,"b":1}', '{"b":1}', '{"a":1,"b":1,"c":1}', '{"b":1,"c":1}'],
])('changes made apart are joined: %s', (_, base, ours, theirs, joined) => {
  expect(merge('json', { known: [base], ours, theirs })).toBe(joined)
})

test('what was put in and taken out again on the way does not come back with what others changed beside it', () => {
  // The images of `sent` equal theirs, so our empty list stands. With `before` as the only known
  // version, "1" would count as their addition and come back.
  const [before, sent, theirs] = ['{"a":{"say":"x","images":[]}}', '{"a":{"say":"x","images":["1"]}}', '{"a":{"say":"y","images":["1"]}}']
  expect(merge('json', { known: [before, sent], ours: before, theirs })).toBe('{"a":{"say":"y","images":[]}}')
})
