/*
 * Pins the counting rules: "snake_case" matches neither pattern, as an underscore is no word
 * boundary, so it gets the fallback of 1.
 */
import { expect, test } from 'vitest'
import { countWords } from './word-count.ts'

test.each([
  ['今天下雨', 4],
  ['Hello world 2024', 3],
  ['hello世界', 3],
  ['snake_case', 1],
  ['！！！', 1],
  ['  ', 0],
  ['𠮷', 1],
])('"%s" has %i words', (text, count) => expect(countWords(text)).toBe(count))
