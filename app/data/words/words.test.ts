/*
 * Checks that Chinese splits into single characters, while decimals, contractions and 120ml stay
 * whole.
 */
import { expect, test } from 'vitest'
import { splitWords } from './split-words.ts'

test.each([
  ['宝宝喝牛奶120ml。', ['宝', '宝', '喝', '牛', '奶', '120ml']],
  ["38.5度, don't worry\nok", ['38.5', '度', "don't", 'worry', 'ok']],
  ['', []],
])('%s has the words %j', (text, words) => expect(splitWords(text)).toEqual(words))
