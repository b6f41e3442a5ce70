/** Small word lists stand in for a language model. */
const moods: [pattern: RegExp, mood: string, index: number, answer: string][] = [
  [/难过|伤心|哭|失落|委屈/, '难过', 3, '听起来有些难过，抱抱你。'],
  [/生气|烦|吵架|讨厌/, '烦躁', 4, '听起来让人心烦，先深呼吸一下。'],
  [/累|困|疲惫|加班|熬夜/, '疲惫', 5, '辛苦了，记得早点休息。'],
  [/担心|紧张|焦虑|害怕/, '担忧', 5, '有些担心也很正常，慢慢来。'],
  [/开心|高兴|快乐|幸福|哈哈|笑|喜欢|太好了/, '开心', 9, '这份开心值得好好记住。'],
]

const calm = { mood: '平静', index: 7, answer: '平平常常的一天，也值得留下来。' }

export function moodOf(text: string) {
  const found = moods.find(([pattern]) => pattern.test(text))
  return found ? { mood: found[1], index: found[2], answer: found[3] } : calm
}

const topics: [topic: string, pattern: RegExp][] = [
  ['育儿', /宝宝|孩子|小宝|喂奶|辅食|幼儿园/],
  ['健康', /医院|体检|发烧|吃药|运动|跑步|体重/],
  ['美食', /吃|饭|菜|蛋糕|火锅|饺子/],
  ['工作', /工作|开会|加班|项目|同事/],
  ['出行', /公园|旅行|出门|爬山|海边|飞机/],
  ['家庭', /爸|妈|奶奶|爷爷|外婆|全家|家人/],
]

export function topicsOf(text: string) {
  const found = topics.filter(([, pattern]) => pattern.test(text)).map(([topic]) => topic)
  return found.length ? found : ['生活']
}

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })
const common = new Set(
  (
    '今天 昨天 明天 我们 你们 他们 一个 一起 自己 这个 那个 还有 没有 然后 因为 所以 觉得 ' +
    '第一次 时候 已经 可以 真的 公斤 公里 厘米 毫升 小时 分钟'
  ).split(' '),
)
/** 40, 一杯, 五分钟, 花了, 得很 */
const saysLittle = /^\d|^[了得]|了$|^[一二两三四五六七八九十百千几半]+(?:[个杯身堂次天周年月日点岁只条件张本段份位下]|分钟|小时|块钱)?$/

/** 两片面包 is about 面包, not about 片面. */
const counted = /[\d一二两三四五六七八九十百千几半]+[片个杯碗块只条张件瓶盒袋根]/g

/** The words used most, the longer ones first. */
export function keywordsOf(text: string, limit: number) {
  const counts = new Map<string, number>()
  for (const { segment, isWordLike } of segmenter.segment(text.replaceAll(counted, ' '))) {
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
  const characters = [...text.replaceAll(/\s+/g, ' ')]
  return characters.slice(0, excerptLength).join('') + (characters.length > excerptLength ? '…' : '')
}
