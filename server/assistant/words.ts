import { readCharacters } from '../limits.ts'

/** Small word lists stand in for a language model. */
const moods: [pattern: RegExp, mood: string, index: number, answer: string][] = [
  [/不想活(?!动)|活不下去|自杀|轻生/, '难过', 1, '我在这里陪着你。请马上告诉身边的人，或打心理热线 12356、急救 120。'],
  [
    /抽搐|惊厥|昏迷|叫不醒|中毒|误[食服吞]|吃了(?:好多|很多|一整?[瓶把]).{0,4}药|家暴|打了我一[拳顿]/,
    '担忧',
    3,
    '要是现在还有危险，请马上打急救 120；有人动手，就报警 110。',
  ],
  [/发烧|咳嗽|生病|呕吐|拉肚子|住院/, '担忧', 4, '希望快点好起来。要是不放心，就去问问医生。'],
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

const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })

/** What says a theme without its name, whether the family has called it one thing or the other. */
const themeWords: [names: string[], words: RegExp][] = [
  [['宝宝', '育儿', '孩子'], /小宝|宝贝|喂奶|奶粉|辅食|尿不湿|幼儿园/],
  [['家人', '家庭'], /爸爸|妈妈|爷爷|奶奶|外公|外婆|姥姥|姥爷|全家|一家人/],
  [['美食', '吃喝'], /好吃|做饭|火锅|饺子|蛋糕|烧烤|大餐|下厨/],
  [['旅行', '旅游', '出行'], /旅行|旅游|出游|爬山|海边|露营|景点/],
  [['工作'], /上班|加班|开会|出差|同事|项目/],
  [['学习'], /读书|看书|上课|考试|复习|背单词/],
  [['运动', '健身'], /跑步|游泳|健身|瑜伽|打球|骑车|骑行/],
  [['健康'], /医院|体检|发烧|感冒|吃药|打针|疫苗/],
  [['宠物'], /小猫|猫咪|小狗|狗狗|遛狗/],
]

/** The word by which a text is about a theme without its name. */
export const otherWordFor = (theme: string, text: string) => themeWords.find(([names]) => names.includes(theme))?.[1].exec(text)?.[0]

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
