import { isOccasion } from '../actors.ts'
import type { Clause } from '../clauses.ts'
import { headOf, isOther, isOurs, type Person } from '../people.ts'

const sum = '(?=\\s*[\\d一二两三四五六七八九十百千万.]+(?:元|块(?:钱|[^\\p{L}]|[\\d一二三四五六七八九半]|$)|$))'
/** Whoever does one of these gets money, spends some, sells, or hands it to somebody. */
const deals = {
  costs: `只要${sum}|(?:结果|居然|竟然|还是|[还只才])收了${sum}|(?:[一每](?:个?人|[家户]))收|(?<=费.{0,3})收了|[问跟向找]我借|借走了?(?=我)|收了?我|扣|(?<!加班|劳务|抚养|课时|过节)费${sum}`,
  gets: [
    `(?<=稿费|课时费|工资|工钱)结了?|收(?=[到了入回益款钱租礼红上来]|${sum})|领(?![导她他带夹])|赚|挣|赢|中了|抽中|报销|返现|提[取出]|刮出|实发|结款|理赔|赔款|赔付|拿了?\\p{L}{0,4}奖|(?<![贷卡])利息|分了?红|补发|(?<=[费款金])到了|流水|营业额|换回来?|换来`,
    `到(?:账|手(?!价))|[进入]账|(?<![获觉])得了|[拿捡拆讨]到|[拿捡换进]了${sum}|(?:医保|保险|公司|单位)给?报|[向跟找问从](?!我).{1,4}[借要]`,
  ].join('|'),
  sells: '(?<!外)卖(?:.{0,3}给)?(?![家部]|(?!了)\\p{L}{0,3}的\\p{L})',
  spends: [
    '花(?![生椰卷菜店盆])|买(?!家|的\\p{L})|付|交(?![通警])|充(?!满)|缴|捐|罚|(?<![出房月])租(?![客金])|请(?!假)|垫|掏|支出|消费|随|输|亏|加油|下单|入手|拿下|收购',
    `出了?${sum}|装修(?!押|款|公)|首付|月供|[换做办结借]了|被.{0,6}骗|忽悠|赏|还(?=款|信用卡|花呗|[房车]贷|贷款)`,
  ].join('|'),
  returns: '退(?![烧休热])|补(?=了?我|[贴助发])',
  hands: [
    '给(?![交付买做换订垫])|送(?=了?[我他她]|给)|奖励(?=了|[我他她自])|奖了?(?=[我他她])|封(?=了|个|红)|转(?![弯转机让])|寄|汇(?!率)|塞|赔|资助|孝敬|分(?=了?我)|带了|捎|借|还(?=了|清|上|钱|[我他她])|找(?=零|回|给|了?我)',
    `包(?=了|个|红|给)|(?<!批)发(?!了?.{0,3}财)(?=了|来|到|给|放|下|出|工资|奖|红包|\\d)|打(?=[钱款来过给到])|[找打]了${sum}`,
  ].join('|'),
}
const anyDeal = new RegExp(
  Object.entries(deals)
    .map(([kind, verbs]) => `(?<${kind}>${verbs})`)
    .join('|'),
  'gu',
)
const wages =
  /工资(?!卡)|兼职|外快|加班费|薪水|薪资|[月年]薪|奖金|年终奖|稿费|课时费|绩效|劳务费|补偿|返利|佣金|奖学金|补[贴助]|津贴|低保|养老金|退休金|抚养费/
const gifts = /红包|压岁钱|生活费|零花钱/
/** What came to us: 转过来了, 发下来了, but 发出去了 */
const towardsUs = /^[^去，]{0,3}来|^到.{0,3}卡/
const receives = /(?:[给还找退赔往送付]了?|[卖转寄汇塞包发打借]给|奖励?了?|赏了?|资助|孝敬|分了)$/

const ofMoney =
  /^了?[^\p{L}]*$|^.{0,2}(?:[\d一二三四五六七八九十百千]|两[百千万块]|钱|红包|压岁|生活|零花|[工奖]|.{0,2}[费礼])/u

/** Words and who is named in them. */
export type Told = Pick<Clause, 'text' | 'people'>

export const cut = ({ text, people }: Told, from: number, to: number): Told => ({
  text: text.slice(from, to),
  people: people
    .filter(({ start, end }) => start >= from && end <= to)
    .map((person) => ({ ...person, start: person.start - from, end: person.end - from })),
})

/** Whether money comes in, is spent, or only goes from others to others. */
export type Flow = 'in' | 'out' | 'elsewhere'

interface Deal {
  kind: keyof typeof deals
  verb: string
  behind: string
  /** Whoever is named as doing it, and whoever does it if nobody is. */
  named?: Person
  doer?: Person
  receiver?: Person
}

/** Which way money goes by the last deal in these words; undefined if they tell of none. */
export function flowIn(told: Told, topic?: Person, all = told.text): Flow | undefined {
  const deal = lastDeal(told, topic)
  if (!deal) return flowOfNoun(told.text, headOf(told.text, told.people) ?? topic)
  const { kind, doer, receiver } = deal
  if (kind === 'costs') return deal.verb === '扣' && (deal.named || /[工奖押薪勤]/.test(all)) ? 'elsewhere' : 'out'
  if (kind === 'sells' && receiver && isOurs(receiver)) return 'out'
  if (kind === 'sells') return isOther(doer) || doer?.circle === 'helper' ? 'elsewhere' : 'in'
  if ((kind === 'gets' || kind === 'spends') && !receiver) return flowOfTrade(deal)
  // 给我添了件棉袄
  if (/^[给送]$/.test(deal.verb) && receiver && !ofMoney.test(told.text.slice(receiver.end)))
    return isOther(doer) ? 'elsewhere' : undefined
  return flowOfGift(deal, told, all)
}

function lastDeal({ text, people }: Told, topic?: Person): Deal | undefined {
  const all = [...text.matchAll(anyDeal)]
  const found = all.findLast(({ 0: verb, index }) => !isNoun(verb, text[index + verb.length])) ?? all.at(-1)
  if (!found) return undefined
  const { 0: verb, index, groups } = found
  const kind = (Object.keys(deals) as (keyof typeof deals)[]).find((kind) => groups![kind])!
  const end = index + verb.length
  const isTrade = kind === 'gets' || kind === 'spends'
  const receiver = people.findLast(
    (person) => (person.start >= end || !isTrade) && !isSelf(person) && isGiven(text, person),
  )
  const head = headOf(text, people)
  const between = text.slice(head?.end, index)
  const named = head === receiver || isOccasion(between) || (isTrade && /\d[元块]/.test(between)) ? undefined : head
  const isAnothers = people.some(({ circle, name }) => circle === 'writer' || name === topic?.name)
  const doer = named ?? (isAnothers || /到[账手]/.test(verb) ? undefined : topic)
  return { kind, verb, behind: text.slice(end), named, doer, receiver }
}

/** 收到捐款 is no donation, and 交了利息 no gain. */
const isNoun = (verb: string, next = '') => /[息红额水费]$/.test(verb) || /[款金费票险]/.test(next)

const isGiven = (text: string, { start }: Person) => receives.test(text.slice(Math.max(0, start - 3), start))
const isSelf = ({ circle, isPronoun }: Person) => circle === 'writer' && isPronoun
/** These begin something of our own, where 花了 only tells what somebody's deed cost. */
export const newDeed = /一个人|买|[付交点订叫换请垫]了?/

/** Helpers and we are the two sides of a deal: what the driver gets we pay. */
function flowOfTrade({ kind, doer, verb }: Deal): Flow {
  if (verb.endsWith('我')) return 'out'
  if (isOther(doer)) return 'elsewhere'
  // 师傅换了个灯泡, but 领导换了辆车
  if (doer?.circle === 'helper' && /^[换做]/.test(verb)) return employer.test(doer.name) ? 'elsewhere' : 'out'
  if (doer?.circle === 'helper')
    return /[买花办请赚挣亏输]|首付|装修/.test(verb) ? 'elsewhere' : verb === '收' ? 'out' : 'in'
  return kind === 'spends' ? 'out' : 'in'
}

function flowOfGift({ kind, verb, behind, named, doer, receiver }: Deal, { text, people }: Told, all: string) {
  const isPay = verb === '发' ? /[资奖薪费金贴钱]/.test(all) : wages.test(all) && verb !== '给'
  const isToUs = towardsUs.test(behind) || /\d[元块]?(?:[过回]来|给我)/.test(all)
  if (receiver) return flowBetween(doer, receiver)
  if (isOther(doer) && (isPay || (verb === '赔' && named?.circle !== 'stranger'))) return 'elsewhere'
  if (doer && !isOurs(doer)) return 'in'
  if (verb === '发' && !people.length && !isPay && !isToUs) return undefined
  return kind === 'returns' || isPay || isToUs || text.includes('收到') ? 'in' : 'out'
}

/** One household has one purse, but what grown children give counts, and so does a child's pocket money. */
function flowBetween(giver: Person | undefined, receiver: Person): Flow {
  const isFromUs = !giver || isOurs(giver)
  if (!isOurs(receiver)) return isFromUs ? 'out' : 'elsewhere'
  if (!isFromUs) return 'in'
  if (receiver.circle === 'child') return 'out'
  return giver?.circle === 'spouse' || receiver.circle === 'spouse' ? 'elsewhere' : 'in'
}

const employer = /公司|单位|学校|老板|领导|主任|经理|平台|政府/

function flowOfNoun(words: string, owner?: Person): Flow | undefined {
  if (!wages.test(words) && !gifts.test(words)) return undefined
  if (isOther(owner) && wages.test(words)) return 'elsewhere'
  return owner?.circle === 'helper' && wages.test(words) && !employer.test(owner.name) ? 'out' : 'in'
}

/** Nothing but a sum, and perhaps who gave or got it: 舅舅666元 */
export const isSumAlone = ({ text, people }: Told) =>
  !text.includes('给') &&
  /^家?\s*[¥￥]?[\d.,一二两三四五六七八九十百千万元块钱毛角]+$/.test(text.slice(people.at(-1)?.end))
