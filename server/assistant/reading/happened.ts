import { isOurs, type Person } from './people.ts'

const anyOf = (...words: string[]) => new RegExp(words.join('|'), 'u')

/** What only sounds like a plan. */
const lookalikes = new RegExp(
  '没想|想[不想念起]|[理思感幻联冥]想|[主只必紧重]要|要(?:么|紧|回)|要的|计划外|希望小学|[功智技性节]能|能[量力源干]|终于能|得[了到很]|还可以|' +
    '[特分个级性区]别|别[人墅的处克]|难忘|看[到中上]医|出差|(?:建议|推荐|答应|[每下]个?.)\\p{L}{0,2}的(?=\\p{L})',
  'gu',
)

/** Not even what is done there has happened. */
const unreal = /如果|要是|假如|听说|据说|新闻|梦|差一?点|险些|相当于|[房油]价|提醒|许了|被偷|别买|赊|捡[到了]|记账上|假[钱币钞]|取出来|账面|利率|面试的|数了[数下]|[元块]钱?[撕塞扔藏]|浮[盈亏]|凑[齐够]|存[进到入]?银行|[转存][^，]{0,8}[到进入成](?:银行卡|余额宝|零钱|理财|基金|定期|存折)|从(?:余额宝|零钱|银行卡|理财)|等(?!了).{1,8}[再就]/
/** Not done yet, unless something was done after all: 想喝奶茶，就点了一杯. */
const planned = anyOf(
  '想|忘|账单|[问跟向找]我借|希望|争取|看[到中上]|相中|盯上|购物车|舍不得|打算|计划|准备|本来|原本|目标|考虑|[约说]好|将来|记得|再买|(?:周末|以后|晚点)再',
  '[明后]天(?!的)|下个?(?:周|星期|月|次)(?!的)|[先再]看看|要|该|必须|至少|(?:^|[我你他她们就还也都又总])得|可以|能|[估预]计',
  '建议|推荐|最好(?![吃喝看玩用的])|劝|催|承诺|答应|推销|别|不[用必让肯许准愿同]|太[贵高]|[高低大小]于|超过|[欠标写]着|挂[网牌上闲咸]',
  '还没|[没未][^了\\d]{0,3}?[\\d一二两三四五六七八九十半]|^[再快]?给我',
)
/** 了 within a clause tells what is done; at its end it only says that something is different now. */
const done = /(?<![为除忘极躺摆挂放])了(?!$|[吧吗呢？?”"])|[\d元块]\D{0,3}[买付交]了$/
const today = /今|昨|现在|目前|刚|后来|终于|结果|实际|[讲砍]到|入手|拿下|下单/
const longAgo =
  /(?<![比有交付还])(?:[去前]年|上个?(?:周|星期|礼拜|月|学期)|小时候|年轻的时|年轻|当[年时]|[以从]前|那时|[\d一二两三四五六七八九十几]个?[年月周]前)(?!的)/

const deal = '[买要收拿借给付订报换签办交还缴充拍修做去发]'
/** How a deal ended, told behind it: 死活没要, 看看就走了, 下周再买. */
const refused = anyOf(
  `[没不别][想能]?(?:舍得)?(?:${deal}|到[账手]|同意|答应|下[手单])[成上他她]?[了吧]?$`,
  '舍不得|[买付]不起|拒绝|放弃|没(?:想好|[决商]定)|(?<!没)忍住|算了$|再说$|缓缓|再看看|犹豫|考虑|纠结|反悔|[先再]拖|取消|删了?$|[送推塞放]回去?了?$|[就看]走了?$',
  '^太贵|不值|不让(?!多)',
)
const accepted = new RegExp(`^.{0,5}(?:${deal}[好完成]?了|拿下|没忍住|下单|入手|到[账手])了?(?:一.|钱)?$`)
/** Even what was bought came back, or isn't paid yet; 烧退了 gives nothing back. */
const undone = anyOf(
  '^[^\\d烧热]{0,8}(?:[退还转]给?我|[退还]回来|退货?|退款)了$|[退还]回去|没有?我|免了$|月底.{0,3}结$|再[付给]$|记账上',
  '^(?:下(?:个?[周月]|次)|[明后]天|改天|回头|年底).{0,4}[发付还买给订到打转]',
)
const hasNumber = /[\d一二两三四五六七八九十百千万]/

interface Statement {
  text: string
  people: Person[]
  /** It only adds a number to the one before it: 想换个手机，5000块 */
  isBare: boolean
  /** It tells of something that was bought or measured. */
  isNamed: boolean
}

/** Which clauses of a sentence tell nothing that has happened today: plans, wishes, quotes, and what was refused behind them. */
export function openIn(clauses: Statement[], isList: boolean) {
  const open: boolean[] = []
  for (const { text, isBare } of clauses) {
    const words = text.replaceAll(lookalikes, '')
    const isPlan = unreal.test(words) || (planned.test(words) && !done.test(text))
    const isPast = longAgo.test(text) && !today.test(text)
    open.push(isPlan || isPast || (!!open.at(-1) && (isBare || isList) && !today.test(text)))
  }
  const isAsked = /[？?]$/.test(clauses.at(-1)?.text ?? '')
  let next: 'undone' | 'refused' | 'accepted' | undefined
  clauses.toReversed().forEach(({ text, people, isNamed }, index) => {
    const at = clauses.length - 1 - index
    const isDone = done.test(text)
    if (next === 'accepted') open[at] = false
    else if (next === 'undone' || (next && !isDone) || (isAsked && !isDone)) open[at] = true
    const decision = undone.test(text) || isTreat(text, people) ? 'undone' : refused.test(text) ? 'refused' : accepted.test(text) ? 'accepted' : undefined
    const hasSum = /[\d元块]/.test(text)
    if (hasSum && (decision === 'undone' || (decision === 'refused' && !isDone))) open[at] = true
    // 爆米花没买 tells of something else than what cost 79 before it.
    next = hasSum || (decision === 'refused' && isNamed) ? undefined : (decision ?? (hasNumber.test(text) ? undefined : next))
  })
  return open
}

/** 爸妈帮着交了 */
function isTreat(text: string, people: Person[]) {
  const last = people.at(-1)
  return !!last && !isOurs(last) && /^.{0,3}(?:[请付交掏出]|买单|结账)了?的?[客钱]?$/.test(text.slice(last.end))
}

/** A week or longer; 这周六 and 这个月的房租 are none. */
const period =
  /(?:[这本]个?(?:周|星期)(?![一二三四五六日天末](?!共))|[这本]个?(?:礼拜|月|学期|季度)|[这近][两几三半]个?[年月周]|半个?[年月]|今年(?!新)|全年|累计|[年月周]下来|以来|为止|已经花|前前后后)(?!的)/
export const isPeriod = (clause: string) => period.test(clause) && !clause.includes('第')

/** Whether a clause adds no more than a word or two to its number. */
const saysNothing = /[\d.\s一二两三四五六七八九十百千万多]|[元块]钱?|左右|[才就要大概只呢]/g
export const isShort = (clause: string) => !/(?<!太.{1,3}|[算够])了/.test(clause) && clause.replaceAll(saysNothing, '').length < 3
