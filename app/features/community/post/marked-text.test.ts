/*
 * Checks which marks are recognised and that no text is lost around them; marked parts are written
 * as kind:text.
 */
import { expect, test } from 'vitest'
import { splitByMarks } from './marked-text.ts'

test.each([
  ['#海边# 真好', ['topic:#海边#', ' 真好']],
  ['#海边 真好', ['#海边 真好']],
  ['和 @小满妈妈，@橘子 去', ['和 ', 'person:@小满妈妈', '，@橘子 去']],
  ['见 https://example.com/a?b=1#c 吧', ['见 ', 'address:https://example.com/a?b=1#c', ' 吧']],
  ['a@b.com', ['a@b.com']],
])('%s', (text, parts) => {
  expect(splitByMarks(text).map(({ text, kind }) => (kind ? `${kind}:${text}` : text))).toEqual(parts)
})
