import { findNumbers, readNumber } from './numbers.ts'
import { anyOf, saysAny } from './vocabulary.ts'

/** What a number is, if it isn't simply what was paid or measured. */
export type Kind = keyof typeof told | 'each'

export interface Figure {
  value: number
  /** What counts in it, if anything is said behind it. */
  unit?: 'yuan' | 'other'
  kind?: Kind
  /** What one of is so dear: 斤 in 30元一斤 */
  per?: string
  start: number
  /** Behind its 元. */
  end: number
}

/** What stands right before a number and tells what it is: 剩下500, 一共花了30 */
const told = {
  /** What was handed back of a larger note. */
  back: '找 找零 找回 找回来 找给',
  total: '一共 总共 合计 总计 加起来 净剩 =',
  /** Of what several paid. */
  share: '[每一]个?人 [每一]家 人均 aa制? 自付 自费 自己[付出掏] [我只][付出] 实付 [折减券]后 [砍讲谈]到 定金 订金 首付 先付 到手',
  change:
    '省 省下 便宜 优惠 减 减免 抵扣? 满 少[收付给] (?<=\\d[元块]?)[送得] 还送 又送 社保 公积金 个税 ' +
    '[重轻高矮胖瘦低降升涨减增长掉跌贵多少]了',
  rest: '[借欠存丢]的 留 医保.{0,2}[刷付报] 剩 剩下 剩余 余额 欠 还有 还差 (?<!没)有 [带揣藏] 额度 预算 (?<!提)取 取出 取现 存',
  price: '[涨降跌升]到 原价 原来 原本 本来 以前 之前 现在 [标报开要叫单定总市售]价 成本 (?<![超充])值 从 都 每[年月周天节次]',
  score: '[评得打]分',
  pause: '[断停歇]了 休息',
} as const
export const between = anyOf('了 掉 [我他她] 是 大概 大约 差不多 将近 [快近约才只就要] 不到 [花交付] [:：]')
const kinds = Object.entries(told).map(
  ([kind, words]) => [kind as Kind, new RegExp(`${anyOf(words)}${between}*\\s*[¥￥]?\\s*$`, 'i')] as const,
)

const total = saysAny(told.total)
export const isTotal = (words: string) => total.test(words)

export const single = '(公?斤|小时|[节次人位天晚月年亩平个只条张件杯瓶袋盒罐包份串本双把支箱桶套盆板针顶头桌片颗粒])'
/** 一斤虾30元, but not 买了一斤30元 */
const perBefore = new RegExp(`(?<![了买第])[一每]个?${single}[^\\d，元块\\s]{0,2}$`)
/** 30元一斤, 20元/人 */
const perBehind = new RegExp(`^[/每一]个?${single}`)

const counters =
  '斤公克个只条张件杯瓶袋盒包份串双本碗根支枝盘粒颗把枚次天小分人箱厘寸桶台套顿两米毫升块对辆层级道行句门位名朵棵株座间栋' +
  '面滴股格键胎帧回餐口匹头副幅封捆叠排桌筐船针折通年月周日号时点秒刻步趟遍页章节组圈度题字篇首场局阵下期美欧港英刀岁楼倍' +
  '代世集部路晚站罐片勺笼壶束提板单亩码段笔'
/** They begin like something that is counted: 花了20回家 */
const otherWords = anyOf('包邮 回[家来] 点了 门票 头[发围] 支[付出] 面[包膜条] 对面 餐费 路费 晚[饭餐上] 笔[记芯袋盒]')
/** 元旦, 5元代金券 */
const otherYuan = '(?:[旦宵]|.{0,3}券)'
const counted = `(?!${otherWords})(?:[${counters}%％a-z/]|[:：.~*×比-]\\d|千[米克卡]|大卡|里路|积分|元${otherYuan})`
const countedBehind = new RegExp(`^[多来余几]?\\s*${counted}`, 'i')

/** Whether a unit follows the number, known or not. */
export const countsSomething = (after: string) => countedBehind.test(after)

/** What 块 counts when it isn't money: 吃了两块, 三块蛋糕, 我们一块去 */
const pieces = anyOf('蛋糕 饼 巧克力 糖 肉 石头 豆腐 .{0,2}瓜 面包 披萨 积木 电池')
const pieceBefore = /[吃切掰咬尝捡搬][了掉]?$/
const pieceBehind = new RegExp(`^块${pieces}`)
const together = /^一块(?!钱)/

/** 三块五毛二, but not 三块五个 */
const tenths = `([\\d二三四五六七八九半])(?![\\d百点.]|(?!两)${counted})(?:[毛角]([\\d一二三四五六七八九])?)?`
const currency = new RegExp(`^[多来余]?\\s*(?:元(?!${otherYuan})(?:(\\d)角)?|块(?:${tenths})?)钱?`)
const sign = /[¥￥]\s*$/

/** 三十七, with 块五 behind it */
export function inYuan(value: number, after: string) {
  if (/^[毛角]钱/.test(after)) return { value: value / 10, length: 2 }
  const [unit, parts = '零', others = parts, cents = '零'] = currency.exec(after) ?? []
  if (unit === undefined) return undefined
  const tenths = others === '半' ? 5 : readNumber(others)!
  return { value: value + tenths / 10 + readNumber(cents)! / 100, length: unit.length }
}

/** 一起, 13800000001 */
const word = /^(?:\D|\d{7,})$/
/** 第二, 双十一, 取件码 336721, and what belongs to the number before it: 21比18, 2米8 */
const partOfWord = /(?:[第双码*×]|\d[点分度米比:：/-])\s*$/

/** How far before a number it is told what the number means. */
const near = 30

/** All numbers of a clause, and what each is. */
export function figuresIn(clause: string): Figure[] {
  const figures: Figure[] = []
  for (const { value, start, end } of findNumbers(clause)) {
    if (value === undefined || start < (figures.at(-1)?.end ?? 0)) continue
    const [before, after] = [clause.slice(Math.max(0, start - near), start), clause.slice(end)]
    const isCut = value < 10 && /^块(?!钱)/.test(after) && (pieceBefore.test(before) || pieceBehind.test(after))
    const isPiece = isCut || together.test(clause.slice(start))
    const yuan = isPiece ? undefined : (inYuan(value, after) ?? (sign.test(before) ? { value, length: 0 } : undefined))
    const [, rate, per = rate] = perBefore.exec(before) ?? perBehind.exec(after.slice(yuan?.length)) ?? []
    const isWord = word.test(clause.slice(start, end)) || partOfWord.test(before)
    figures.push({
      ...{ value: yuan?.value ?? value, start, end: end + (yuan?.length ?? 0) },
      unit: yuan ? 'yuan' : isWord || countsSomething(after) ? 'other' : undefined,
      kind: kinds.find(([, words]) => words.test(before))?.[0] ?? (per ? 'each' : undefined),
      per,
    })
  }
  return figures
}
