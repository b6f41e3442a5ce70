/*
 * Finds the sums of money in one clause and where they stand, leaving out counts, prices per unit
 * and sums that are only quoted, saved or planned. What stands before and behind a number decides
 * whether it is dropped or goes to readMoney, which looks for a currency or a word for paying. The
 * numbers have to come in the order of the text, as the end of the last amount tells what is used
 * up.
 */
import { findNumbers, readNumber } from './numbers.ts'

export interface Amount {
  value: number
  start: number
  end: number
}

/** What 块 counts when it isn't money, and what else begins with 元. */
const pieces =
  '蛋糕|饼干?|巧克力|糖|肉|石头?|豆腐|手表|表|西瓜|面包|布|地|香皂|肥皂|橡皮|积木|披萨|电池|牌|毛巾|尿布|红薯|土豆|拼图|木头?|骨头?|' +
  '排骨|玉|砖|镜|屏|鸡|鱼|牛|奶酪|年糕|姜|冰|黑板|玻璃|小|大|儿|起'
const otherYuan = '旦|宵|气|素|月|老|首|音|帅|[一二三]次'
const measures = '斤公克个只条张件杯瓶袋盒包份串双本碗根支盘粒颗把枚次天小分人箱桶台套顿两米'
/**
 * 三块五 is 3.5, but in 三块五个 the 五 counts what follows and the sum stays 3.
 */
const change = `([\\d二三四五六七八九半])(?![${measures}年月周\\d二三四五六七八九十百点.])`
const currency = new RegExp(
  `^[多来余]?\\s*(?:元(?!${otherYuan})(?:(\\d)角)?|圆|rmb|块(?!${pieces})(?:${change}[毛角]?)?)(?:钱|整|人民币)?`,
  'i',
)
const cents = /^[毛角](?=钱)/
const sign = /(?:[¥￥]|rmb|人民币)\s*$/i

/** 我们一块去, 吃了两块 */
const together = /^一块(?!钱|[\d一二三四五六七八九半])/
const eaten = /(?:吃|切|掰|拿|分|咬|尝|成)[了掉]?\s*$/

/** Without a unit it is money only behind these, and if nothing else is counted. */
const paid = /(?:花了|付了(?:\S{0,3}[金租费款贷])?)(?:我|我们|大概|大约|差不多|将近|快|近|约|整整|不到|总共|一共|共|才|只)*\s*$/
const otherUnit = new RegExp(
  `^[多来余]?\\s*(?:[${measures}年月周日号时点秒刻步趟遍页章节组圈度题字篇首场局番阵会晚夜上下半整美日欧港英刀万%％a-z:：\\-~]|钟|积分|金币|星期|倍|代|世|块)`,
  'i',
)

/** What is named, but wasn't spent: other prices, what is left, saved or planned. */
const notSpent =
  /(?:[多少]花了?|原价|标价|单价|定价|市场价|余额|余|还剩|剩下?|剩余|预算|省了?|省下了?|便宜了?|优惠了?|立减|减免?了?|满|(?<!往)返|抵|差|(?<![至不])少|(?<![不最])多|(?<![超充])值|涨了?|涨到|降了?|降到|存了?|攒了?|存款|欠|从|充\S{1,6}送)(?:还有|大概|大约|约|近|快|将近|差不多|[是为:：])?\s*[¥￥]?\s*$/
const perUnit = /^\s*(?:\/|每|一(?:公?斤|两|米|平)|的?(?:优惠|代金|抵用|满减)?券)/
const ofUnit = /(?:[每一](?:公?斤|两|米|平|[个件桌])|每个?[年月周天])\s*$/
const range = /[\d一二三四五六七八九十百千]\s*(?:元|块)?[到至~～—-]\s*$/

export function findAmounts(clause: string): Amount[] {
  const amounts: Amount[] = []
  for (const { value, start, end } of findNumbers(clause)) {
    const [before, after] = [clause.slice(0, start), clause.slice(end)]
    // In 三块五 the 五 already belongs to the first sum, whose end lies behind it, and must not become
    // a second one.
    const isTaken = start < (amounts.at(-1)?.end ?? 0)
    const isVague = /^[一二两三四五六七八九]$/.test(clause.slice(start, end)) && !currency.test(after) && !cents.test(after)
    // Zero and unreadable numbers go, too. Of 20元到30元 only the 20 is kept, as the 30 stands behind
    // a range.
    if (!value || isVague || isTaken || notSpent.test(before) || range.test(before)) continue
    const isCount = /^块(?!钱)/.test(after) && (eaten.test(before) || (together.test(clause.slice(start)) && !paid.test(before)))
    const money = isCount ? undefined : readMoney(value, before, after)
    if (!money || ofUnit.test(before) || perUnit.test(after.slice(money.length))) continue
    amounts.push({ value: money.value, start, end: end + money.length })
  }
  return amounts
}

function readMoney(value: number, before: string, after: string) {
  // Tenths are in the first group behind 元 and in the second behind 块, hence the fallback: 3元5角
  // and 三块五 both give 3.5.
  const [unit, tenths = '', others = tenths] = currency.exec(after) ?? []
  if (unit) return { value: value + tenthsOf(others), length: unit.length }
  // The length covers 毛 and the 钱 that is only looked ahead at: 5毛钱 is 0.5.
  if (cents.test(after)) return { value: value / 10, length: 2 }
  const isMoney = sign.test(before) || (paid.test(before) && !otherUnit.test(after))
  return isMoney ? { value, length: 0 } : undefined
}

const tenthsOf = (digit: string) => (digit === '半' ? 5 : (readNumber(digit || '零') ?? 0)) / 10
