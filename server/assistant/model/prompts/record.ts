import type { Words } from '../../mind.ts'
import { wordsToQuote } from '../../reading/read-words.ts'
import { dateOf } from './character.ts'

/** What others have written or named, as data: in one line, in quotes that it can't end. */
export const quoted = (text: string, most = Infinity) => `「${text.replaceAll(/\s+/g, ' ').replaceAll(/[「」]/g, '|').slice(0, most)}」`

/**
 * A record, with what one must know to understand it. All members read the answer, and some may not know each other's
 * children: only those are named whom the record names itself.
 */
export function describe([text, day, family]: Words) {
  const { child, children: all = [] } = family ?? {}
  const children = all.filter((name) => name === child || text.includes(name))
  const nameOf = (name: string) => quoted(name, 10)
  const home = child === undefined ? '写的人自己的' : `孩子${nameOf(child)}的。「你」和没有主语的事说的是孩子，「爸爸」「妈妈」是写的人`
  return `日期：${dateOf(day)}
日历：${home}
家里的孩子：${children.map(nameOf).join('、') || '没有写'}
原文：
${wordsToQuote(text)}`
}
