import { findNumbers, readNumber } from './numbers.ts'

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

/** Right before a number, but for words such as 大概. */
const told = {
  /** What was handed back of a larger note. */
  back: '找(?:零|回来?|给?了?[我他她]|了)',
  total: '[一总]共|[合总]计|加起来|净[赚落剩]|^共|[=＝]',
  /** Of what several paid. */
  share: '[每一]个?人|[每一][家户位]|人均|aa制?|自[己付费][付出掏]?|我只?[付出]|实[付发]|到手|[砍讲谈]到|[定订]金|首付|先[付交]了?',
  change:
    '省下?了?|便宜了?|优惠了?|减免?了?|抵扣?了?|[砍抹]掉?了?|(?<!往)返|满|(?<=\\d[元块]?)[送得]|(?:扣|^|\\s)(?:社保|公积金|个?税)扣?|[还又店]送了?|' +
    '[重轻高矮胖瘦低降升涨减增长掉跌贵多少]了|(?<![最不])多|少[收付给找还]了?[我他她]?|涨(?!价|到)\\D{0,4}|比[^，]{1,8}[重轻高矮胖瘦低多少]\\S?',
  rest:
    '[借欠存丢]的|留(?:了|出|着)?|医保.{0,2}[刷付报]了?|剩[下余]?了?|余额?|券|缺了?|欠[他她]?|还有|(?<!出)差|(?<![没所])有(?!点|个)|[带揣藏]了?着?|' +
    '额度|预算|放(?:进|了)?|赎回|提现|定投(?:基金)?|(?<![提领收])取[出了现]?(?:款|退休金|养老金|工资)?|存了?',
  price:
    '[涨降跌升]到|最低(?:还款)?|单程|千字|[时日]薪|^[他她]|原[价来本]说?|本来|[之以]前\\D{0,3}|小时候|现在|[标报开要叫单定总市售]价|标|平时|' +
    '(?<![超充])值|挂牌?|从|都|每(?!个?人|[家户位])[^\\d，]{1,3}|(?<!外)卖(?!了)|成本|进价|应发|[买当]时',
  score: '[评得打]分|质量',
  pause: '[断停歇]了|休息了?|中间',
} as const
const roughly = '(?:大概|大约|差不多|将近|快|近|约|不到|整整|才|只要?|就要?|要|花了?|[是为:：了])*\\s*[¥￥]?\\s*$'
const kinds = Object.entries(told).map(([kind, words]) => [kind as Kind, new RegExp(`(?:${words})${roughly}`, 'i')] as const)

export const isTotal = (words: string) => new RegExp(told.total).test(words)

const rates = '公?斤|小时|[节次人位天晚月年亩平]'
const singles = '[个只条张件杯瓶袋盒罐包份串本双把支箱桶套盆板针顶头桌片颗粒]'
/** 一斤30元, but not 买了一斤30元 */
const perBefore = new RegExp(`(?<![了买第])[一每](?:个?(${rates})[^\\d，元块]{0,3}|(${singles})(?:才|只?要|卖)?)\\s*$`)
/** 30元一斤, 20元/人 */
const perBehind = new RegExp(`^[/每一](?:个?(${rates})|(${singles}))`)

const things =
  '斤公克个只条张件杯瓶袋盒包份串双本碗根支枝盘粒颗把枚次天小分人箱厘寸桶台套顿两米毫升块对辆层级道行句门位名朵棵株座间栋顶面滴股格键胎帧回餐口匹头副幅封捆叠排桌筐船针折通' +
  '年月周日号时点秒刻步趟遍页章节组圈度题字篇首场局阵下招成期美欧港英刀岁楼倍代世集部码路晚站罐片勺笼壶束提板单注亩'
/** They begin like units: 花了20回家 */
const otherWords =
  '提前|包[车邮]|点[了菜外]|把[车它]|门票|回[家来去]|下[馆单厨]|分(?:给|\\d*期)|本来|场地|排队|口红|头发|支[付出]|面[包膜条]|小吃|对面|公交|台灯|餐费|双十|路费|晚[饭餐上奶\\d]|餐[前后]|英语'
/** 元旦, 5元代金券 */
const otherYuan = '(?:[旦宵气素月老首音帅]|.{0,3}券)'
const unitBehind = new RegExp(
  `^[多来余几]?\\s*(?!${otherWords})(?:[${things}%％a-z/]|[:：.~*×比-]\\d|['‘’′"″]|千[米克卡]|[大兆]卡|卡路里|兆|里路|钟|积分|金币|星期|元${otherYuan})`,
  'i',
)

/** Whether a unit follows the number, known or not. */
export const countsSomething = (after: string) => unitBehind.test(after)

/** What 块 counts when it isn't money. */
const pieces =
  '蛋糕|饼|巧克力|糖|肉|石|豆腐|手?表|瓜|面包|布|地|.?皂|橡皮|积木|披萨|电池|牌|毛巾|.薯|土豆|拼图|木|.?骨|玉|砖|镜|屏|鸡|鱼|牛|奶酪|年糕|姜|冰|黑?板|玻璃|[大小儿起](?!葱)'
/** 三块五, but not 三块五个 */
const tenths =
  '([\\d二三四五六七八九半])(?!包(?!邮)|[两二三四五六七八九](?![斤个只条张件瓶袋盒份双本支把板])|(?<!\\d)十|' +
  '[\\d百点.斤公克个只条张件杯瓶袋盒份串双本碗根支盘粒颗把枚次天年月小分人箱桶台套米])'
const currency = new RegExp(
  `^[多来余]?\\s*(?:元(?!${otherYuan})(?:(\\d)角)?|快(?=钱|$)|rmb|块(?!(?:${pieces})(?!\\d+块))(?:${tenths}(?:[毛角](?:([\\d一二三四五六七八九])(?:分|(?![\\d${things}])))?)?)?)钱?`,
  'i',
)
const sign = /[¥￥]\s*$/
/** 我们一块去, 吃了两块, 切了三块西瓜两块哈密瓜 */
const together = /^一块(?!钱|[\d一二三四五六七八九半])/
const eaten = /(?:吃|切|掰|拿|分|咬|尝|成|捡|搬)[了掉]?\s*(?:[\d一二两三四五六七八九十半]+块[^，\d了元钱]{1,6})*$/

/** 三十七, with 块五 behind it */
export function inYuan(value: number, after: string) {
  if (/^[毛角]钱/.test(after)) return { value: value / 10, length: 2 }
  const [unit, parts = '零', others = parts, cents = '零'] = currency.exec(after) ?? []
  return unit === undefined ? undefined : { value: value + (others === '半' ? 5 : readNumber(others)!) / 10 + readNumber(cents)! / 100, length: unit.length }
}

/** 一起, 13800000001 */
const word = /^(?:\D|\d{7,})$/
/** 双十一, and the petrol 92的 */
const name = /^(?:双十[一二]|.?9[258]的)/
/** 第二, 取件码 336721, and what belongs to the number before it: 21比18, 2米8 */
const partOfWord = /(?:[a-z*×]|(?:[第码]|(?<!挂)号|\d[点分度米比:：/-])\s*)$/i

/** How far before a number it is told what the number means. */
const near = 30

/** All numbers of a clause, and what each is. */
export function figuresIn(clause: string): Figure[] {
  const figures: Figure[] = []
  for (const { value, start, end } of findNumbers(clause)) {
    if (value === undefined || start < (figures.at(-1)?.end ?? 0)) continue
    const [before, after] = [clause.slice(Math.max(0, start - near), start), clause.slice(end)]
    const isPiece = /^块(?![钱的])/.test(after) && ((value < 10 && eaten.test(before)) || together.test(clause.slice(start)))
    const yuan = isPiece ? undefined : (inYuan(value, after) ?? (sign.test(before) ? { value, length: 0 } : undefined))
    const [, rate, per = rate] = perBefore.exec(before) ?? perBehind.exec(after.slice(yuan?.length)) ?? []
    const isWord = word.test(clause.slice(start, end)) || name.test(clause.slice(Math.max(0, start - 1))) || partOfWord.test(before)
    figures.push({
      ...{ value: yuan?.value ?? value, start, end: end + (yuan?.length ?? 0) },
      unit: yuan ? 'yuan' : isWord || countsSomething(after) ? 'other' : undefined,
      kind: kinds.find(([, words]) => words.test(before))?.[0] ?? (per ? 'each' : undefined),
      per,
    })
  }
  return figures
}
