/*
 * Checks which words count as tags, how a text is split for readers and which names a tapped tag
 * leads to.
 */
import { expect, test } from 'vitest'
import { getTags, namesBehind, splitByTags } from './hash-tags.ts'

// In #a#b a lone # ends no tag, so only b counts; the signs inside web addresses are passed over.
test.each([
  ['今天 #早餐 好吃 ＃早餐', ['早餐']],
  ['#a#b', ['b']],
  ['#a＃#b', ['a', 'b']],
  ['#abc,def # x', ['abc,def']],
  ['#育儿 https://mp.weixin.qq.com/s/AbCd#rd https://example.com/a#睡眠', ['育儿', '睡眠']],
])('tags of %s', (text, expected) => {
  expect(getTags(text)).toEqual(expected)
})

test('a reader finds the name of a tag without its punctuation', () => {
  expect(splitByTags('去公园#散步，很开心 #abc,def')).toEqual(['去公园', '#散步', '，很开心 ', '#abc', ',def'])
  expect(splitByTags('http://example.com/#rd')).toHaveLength(1)
})

test('a tag leads to its own text, too, also where words follow it without a blank', () => {
  expect(namesBehind('去公园 #散步，很开心 #散步鞋', '#散步')).toEqual(['散步', '散步，很开心'])
})
