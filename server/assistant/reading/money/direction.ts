import { headOf, isOther, isOurs, type People, type Person } from '../people.ts'

const digit = '[\\d一二两三四五六七八九十]'
/** Whoever does one of these spends money, gets some, or hands it to somebody. */
const deals = {
  spends:
    '花(?![生椰卷菜店盆])|买(?!家)|付|交(?![通警])|充(?!满)|缴|捐|罚|(?<!出)租(?![客金])|请(?!假)|垫|掏|支出|消费|随|输|亏|加油|下单|入手|拿下|装修(?!押|款|公)|首付|月供|[换做办结借]了|被骗|赔|奖励?(?=了|[我他她])|' +
    '还(?=款|信用卡|花呗|[房车]贷|贷款)',
  gets:
    `收(?:了?我)?(?!拾|费|藏|据)|实发|(?:医保|保险|公司|单位)报|领(?![导她他])|赚|挣|卖(?!家)|赢|中了|抽中|到[账手]|[进入]账|报销|返现|提取|(?<![获觉])得了|[拿捡拆讨]到|拿了(?=[\\d一二两三四五六七八九十百千万]+[元块])|抢[到了](?=.{0,3}(?:${digit}|红包))|` +
    `换回?来|流水|营业额|分红|利息|[向跟找问](?!我).{1,4}借`,
  returns: '退(?![烧休热])|补(?=了?我|[贴助发])',
  hands:
    `给|赏|封(?=了|个|红)|转(?![弯转机让])|寄|汇(?!率)|塞|还(?=了|清|上|钱|[我他她])|找(?=零|回|给|了?我|了${digit})|` +
    `包(?=了|个|红|给)|发(?=了|来|到|给|放|下|出|工资|奖|红包|${digit})|打(?=了?${digit}|[钱款来过给])|借`,
}
const deal = new RegExp(
  Object.entries(deals)
    .map(([kind, verbs]) => `(?<${kind}>${verbs})`)
    .join('|'),
  'g',
)
const wages = /工[资钱](?!卡)|兼职|外快|加班费|薪水|薪资|月薪|奖金|年终奖|稿费|劳务费|奖学金|补[贴助]|津贴|低保|养老金|退休金|抚养费/
const gifts = /红包|压岁钱|生活费|零花钱/
/** What came to us: 转过来了, 发下来了, but 发出去了 */
const towardsUs = /^[^去，]{0,3}来/
/** What was said of others before this is why we pay: 外婆生日 */
const occasion = /[帮替]我|走了|去世|寿|生日|结婚|婚礼|满月|百日|住院|手术|看病|搬家|聚会|聚餐|(?<![后本原起出回])来(?!了?[\d一二三四五六七八九十])/
const receives = /(?:[给还找退赔往]了?|[转寄汇塞包发打借]给|奖励?了?)$/

/** Whether money comes in, is spent, or only goes from others to others. */
export type Flow = 'in' | 'out' | 'elsewhere'

/** Which way money goes by the last deal in these words; undefined if they tell of none. */
export function flowIn(words: string, people: People, topic?: Person, all = words): Flow | undefined {
  const found = [...words.matchAll(deal)].at(-1)
  const named = people.findIn(words)
  const until = found?.index ?? words.length
  const { spends, gets, returns } = found?.groups ?? {}
  const isGift = found && !spends && !gets
  const receiver = named.findLast(
    ({ start }) => (isGift || start > until) && receives.test(words.slice(Math.max(0, start - 3), start)),
  )
  const head = headOf(words, named)
  const isForUs = !!head && !isGift && occasion.test(words.slice(head.end, until))
  const doer = isForUs || (head && head === receiver) ? undefined : (head ?? (named.length ? undefined : topic))
  if (!found) return flowOfNoun(words, doer)
  if (!isGift && !receiver) return flowOfDeal(!!spends, doer, found[0])
  const isPay = wages.test(all) && found[0] !== '给'
  if (found[0] === '发' && !named.length && !isPay && !towardsUs.test(words.slice(until + 1))) return undefined
  if (isPay && !receiver && isOther(doer)) return 'elsewhere'
  return flowOfGift(doer, receiver, !!returns || isPay || /收到/.test(words) || towardsUs.test(words.slice(until + 1)))
}

/** Helpers and we are the two sides of a deal: what the driver gets we pay. */
function flowOfDeal(isSpent: boolean, doer: Person | undefined, verb: string): Flow {
  if (verb.endsWith('我')) return 'out'
  if (isOther(doer)) return 'elsewhere'
  if (doer?.circle === 'helper') return /[买卖赚挣亏输]/.test(verb) ? 'elsewhere' : verb === '收' ? 'out' : 'in'
  return isSpent ? 'out' : 'in'
}

function flowOfGift(giver: Person | undefined, receiver: Person | undefined, isToUs: boolean): Flow {
  const isFromUs = !giver || isOurs(giver)
  if (!receiver) return isFromUs ? (isToUs ? 'in' : 'out') : 'in'
  if (!isOurs(receiver)) return isFromUs ? 'out' : 'elsewhere'
  if (!isFromUs) return 'in'
  if (receiver.circle === 'child') return 'out'
  if (giver?.circle === 'spouse' || receiver.circle === 'spouse') return 'elsewhere'
  return 'in'
}

function flowOfNoun(words: string, owner?: Person): Flow | undefined {
  if (!wages.test(words) && !gifts.test(words)) return undefined
  if (isOther(owner) && wages.test(words)) return 'elsewhere'
  return owner?.circle === 'helper' ? 'out' : 'in'
}

/** Nothing but a sum, and perhaps who gave or got it: 舅舅666元 */
export function isSumAlone(words: string, people: People) {
  const from = people.findIn(words).at(-1)?.end ?? 0
  return /^家?\s*[¥￥]?[\d.,一二两三四五六七八九十百千万元块钱毛角]+$/.test(words.slice(from)) && !/给/.test(words)
}
