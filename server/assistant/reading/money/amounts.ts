import { countsSomething } from '../measures.ts'
import { findNumbers, readNumber } from '../numbers.ts'

export interface Amount {
  value: number
  start: number
  end: number
}

/** What 块 counts when it isn't money, and what else begins with 元. */
const pieces =
  '蛋糕|饼干?|巧克力|糖|肉|石头?|豆腐|手表|表|西瓜|面包|布|地|香皂|肥皂|橡皮|积木|披萨|电池|牌|毛巾|尿布|红薯|土豆|拼图|木头?|骨头?|' +
  '排骨|玉|砖|镜|屏|鸡|鱼|牛|奶酪|年糕|姜|冰|黑板|玻璃|小|大|儿|起'
const otherYuan = '旦|宵|气|素|月|老|首|音|帅|店|[一二三]次'
/** 三块五, but not 三块五个 */
const change = '([\\d二三四五六七八九半])(?!包(?!邮)|[\\d二三四五六七八九十百点.斤公克个只条张件杯瓶袋盒份串双本碗根支盘粒颗把枚次天年月小分人箱桶台套两米])'
const currency = new RegExp(
  `^[多来余]?\\s*(?:元(?!${otherYuan})(?:(\\d)角)?|圆|rmb|人民币|蚊(?![子香帐])|块(?!${pieces})(?:${change}[毛角]?)?)(?:钱|整|人民币)?`,
  'i',
)
const dimes = /^[毛角](?=钱)/
const sign = /(?:[¥￥]|rmb|人民币)\s*$/i

/** 我们一块去, 吃了两块, 切了三块西瓜两块哈密瓜 */
const together = /^一块(?!钱|[\d一二三四五六七八九半])/
const eaten = /(?:吃|切|掰|拿|分|咬|尝|成|捡|搬)[了掉]?\s*(?:[\d一二两三四五六七八九十半]+块[^，\d了元钱]{1,6})*$/

const roughly = '大概|大约|差不多|将近|快|近|约|不到|整整|总共|一共|共|才|只|小'
/** Without a unit it is money only behind these, and if nothing else is counted. */
const paid = new RegExp(`(?:花[了掉费]|[付交充转还找给收赚挣捐罚打]了|收\\S?[礼租]金|(?:发|到手)工资了?|到账|收到)(?:\\S{0,3}[金租费款贷包呗账卡])?(?:我们?|${roughly})*\\s*$`)

/** What is named, but wasn't spent: other prices, what is left, saved or fetched from the bank. */
const unspent = [
  '(?<!差不|多|又)[多少]花了?|(?<![提领收])取了?|取出|取现|提现|[存攒藏]了?|存款|省下?了?|欠(?!款)[^的\\s]{0,4}|额度|最[低高]\\S{0,3}|可达|(?<!外)卖',
  '都|[没跌]了|少[收付给交花]了?(?:我们?)?|砍掉?了?|现在|应发|成本|本金|原来|之前|以前|本来|原价|总价|(?<!鼠)标|[标报开要叫]价|单价|定价|市场价|(?<![超充])值|预算|余额|余|还剩|剩[下了]?|剩余|有',
  '[只就]带了|带着|揣[了着]?|(?<!号)挂了|准备了|挂牌|悬赏|酬谢|平[时常]|通常|一般|便宜了?|抹掉?了?|彩礼|扣了?[他她我]|贵了?|优惠了?|立减|减免?了?|(?<![小阿满圆美])满|(?<!往)返|抵扣?了?|(?<=^|[元块])送|(?:还|另外?|额外|[家板台])送了?|差|赊了?|(?<![至不])少了?|(?<![不最多])多了?|涨(?:到?了?|\\S{0,3}[费资薪])|降到?了?|从',
]
const notSpent = new RegExp(`(?:${unspent.join('|')})(?:还有|[是为:：]|${roughly})?\\s*[¥￥]?\\s*$`)
const range = /[\d一二三四五六七八九十百千]\s*(?:元|块)?[到至~～—-]\s*$/
const eachBefore = /(?:(?<![了买])一(?:公?斤|两|米|平|小时|[个件桌])|每(?:[^人位家]|公斤|个[年月周天]|小时))(?:[才要就]|只要?)?\s*$/
const eachBehind = /^\s*(?:[/一1](?:公?斤|两|米|平|吨|升)|\/[月年]|每|存|太贵|省[下了]|一个月|的?[纸假新]?[币钞]|购物卡|的?(?:优惠|代金|抵用|满减|购物)?券)/

/** How far before a number it is told what the number means. */
const near = 30

/** The sums that a clause tells of, in yuan. */
export function findAmounts(clause: string): Amount[] {
  const amounts: Amount[] = []
  for (const { value, start, end } of findNumbers(clause)) {
    const isTaken = start < (amounts.at(-1)?.end ?? 0)
    const before = clause.slice(Math.max(0, start - near), start)
    const money = value && !isTaken && readMoney(value, before, clause.slice(start, end), clause.slice(end))
    if (!money || notSpent.test(before) || range.test(before) || eachBefore.test(before)) continue
    if (eachBehind.test(clause.slice(end + money.length))) continue
    amounts.push({ value: money.value, start, end: end + money.length })
  }
  return amounts
}

/** 三十七, with 块五 behind it */
export function inYuan(value: number, after: string) {
  const [unit, tenths = '零', others = tenths] = currency.exec(after) ?? []
  return unit === undefined ? undefined : { value: value + (others === '半' ? 5 : readNumber(others)!) / 10, length: unit.length }
}

function readMoney(value: number, before: string, number: string, after: string) {
  if (isPiece(before, number, after)) return undefined
  const yuan = inYuan(value, after)
  if (yuan) return yuan
  if (dimes.test(after)) return { value: value / 10, length: 2 }
  const isSum = number.length > 1 || /\d/.test(number)
  const isMoney = sign.test(before) || (isSum && paid.test(before) && !countsSomething(after))
  return isMoney ? { value, length: 0 } : undefined
}

const isPiece = (before: string, number: string, after: string) =>
  /^块(?![钱的])/.test(after) && (eaten.test(before) || (together.test(number + after) && !paid.test(before)))
