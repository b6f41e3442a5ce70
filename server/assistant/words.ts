import { readCharacters } from '../limits.ts'
import { withoutAddresses } from './record-text.ts'

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })

const common = new Set(
  (
    '今天 昨天 明天 早上 上午 中午 下午 晚上 今晚 昨晚 刚才 刚刚 现在 最近 最后 以前 以后 之前 之后 后来 原来 本来 ' +
    '我们 你们 他们 她们 大家 自己 这个 那个 这样 那样 这么 那么 这里 那里 哪里 什么 怎么 为什么 ' +
    '还有 没有 都有 也有 也没有 不是 就是 还是 也是 都是 只是 不会 不能 不要 不用 不太 不好 舒服 不知道 知道 觉得 可以 应该 需要 ' +
    '然后 因为 所以 如果 虽然 但是 可是 不过 而且 或者 只要 只有 其实 可能 可能是 大概 大概是 一定 不一定 ' +
    '已经 一直 一直在 总是 终于 突然 忽然 差点 真的 真是 非常 特别 比较 有点 有些 很多 好多 不少 很好 也好 ' +
    '一个 一些 一点 一下 一样 一起 第一次 时候 出来 出去 下来 起来 过来 过去 回来 回去 ' +
    '公斤 公里 厘米 毫升 小时 分钟'
  ).split(' '),
)
/** 40, 一杯, 五分钟, 花了, 得很 */
const saysLittle = /^\d|^[了得]|了$|^[一二两三四五六七八九十百千几半]+(?:[个杯身堂次天周年月日点岁只条件张本段份位下]|分钟|小时|块钱)?$/

/** 两片面包 is about 面包, not about 片面. A number begins once, not anew at each of its characters. */
const counted = /(?<![\d一二两三四五六七八九十百千几半])[\d一二两三四五六七八九十百千几半]+[片个杯碗块只条张件瓶盒袋根]/g

/** 买菜花了86元 is about no 菜花. */
const spent = /(?<=买菜)花了/g

/** The words used most, the longer ones first. 团团长牙了 is about 团团, not about a 团长, where somebody has this name. */
export function keywordsOf(text: string, limit: number, names: string[] = []) {
  const counts = new Map<string, number>()
  let rest = withoutAddresses(text.slice(0, readCharacters)).replaceAll(spent, ' ').replaceAll(counted, ' ')
  for (const name of names) {
    const parts = rest.split(name)
    if (parts.length > 1) counts.set(name, parts.length - 1)
    rest = parts.join(' ')
  }
  for (const { segment, isWordLike } of segmenter.segment(rest)) {
    const says = isWordLike && segment.length > 1 && !common.has(segment) && !saysLittle.test(segment)
    if (says) counts.set(segment, (counts.get(segment) ?? 0) + 1)
  }
  // Taken apart it would say the opposite. What hurts says more: so it comes last.
  if (rest.includes('不舒服')) counts.set('不舒服', 0)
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
