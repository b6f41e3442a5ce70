import { readCharacters } from '../limits.ts'

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })

const common = new Set(
  (
    '今天 昨天 明天 我们 你们 他们 一个 一起 自己 这个 那个 还有 没有 然后 因为 所以 觉得 ' +
    '第一次 时候 已经 可以 真的 公斤 公里 厘米 毫升 小时 分钟'
  ).split(' '),
)
/** 40, 一杯, 五分钟, 花了, 得很 */
const saysLittle = /^\d|^[了得]|了$|^[一二两三四五六七八九十百千几半]+(?:[个杯身堂次天周年月日点岁只条件张本段份位下]|分钟|小时|块钱)?$/

/** 两片面包 is about 面包, not about 片面. A number begins once, not anew at each of its characters. */
const counted = /(?<![\d一二两三四五六七八九十百千几半])[\d一二两三四五六七八九十百千几半]+[片个杯碗块只条张件瓶盒袋根]/g

/** The words used most, the longer ones first. */
export function keywordsOf(text: string, limit: number) {
  const counts = new Map<string, number>()
  for (const { segment, isWordLike } of segmenter.segment(text.slice(0, readCharacters).replaceAll(counted, ' '))) {
    const says = isWordLike && segment.length > 1 && !common.has(segment) && !saysLittle.test(segment)
    if (says) counts.set(segment, (counts.get(segment) ?? 0) + 1)
  }
  const weight = ([word, count]: [string, number]) => count * 10 + word.length
  return [...counts]
    .sort((a, b) => weight(b) - weight(a))
    .slice(0, limit)
    .map(([word]) => word)
}

const excerptLength = 30

/** The beginning, in one line. */
export function excerptOf(text: string) {
  const characters = [...text.slice(0, readCharacters).replaceAll(/\s+/g, ' ')]
  return characters.slice(0, excerptLength).join('') + (characters.length > excerptLength ? '…' : '')
}
