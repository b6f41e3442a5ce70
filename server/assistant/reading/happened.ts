import { isOurs, type Person } from './people.ts'
import { anyOf, saysAny } from './vocabulary.ts'

/** What only sounds like a plan. */
const lookalikes = new RegExp(
  anyOf(
    '没想 想不到 想[念起] [理思感幻联]想 [主只必紧重]要 要么 要紧 计划外 [功智技性节]能 能[量力] 得[了到很] 还可以 ' +
      '[特分个级性区]别 别[人墅的处] 难忘 看[到中上]医 出差',
  ),
  'g',
)

/** Not even what is done there has happened. */
const unreal = saysAny('如果 要是 假如 听说 据说 新闻 梦 差一?点 险些 提醒 购物车 被偷 赊 捡[到了] 等(?!了).{1,8}[再就]')
/** Our own money, which only lies somewhere else now. */
const moved = saysAny('存[进到入]?银行 取出来 从(?:余额宝|零钱|银行卡) 私房钱')
/** Not done yet, unless something was done after all: 想喝奶茶，就点了一杯 */
const planned = saysAny(
  '想 忘 希望 争取 看[到中上] 相中 舍不得 打算 计划 准备 本来 原本 目标 考虑 [约说]好 将来 记得 (?:周末|以后|晚点)再 ' +
    '[明后]天(?!的) 下个?(?:周|星期|月|次)(?!的) [先再]看看 要 该 必须 至少 可以 能 [估预]计 ' +
    '建议 推荐 最好 劝 催 答应 推销 别 不[用必让肯许] 太[贵高] 超过 还没 [没未][^了\\d]{0,3}[\\d一二两三四五六七八九十半] ^[再快]?给我',
)
/** 了 within a clause tells what is done; at its end it only says that something is different now. */
const done = /(?<![为除忘])了(?![？?]?$)/
const today = saysAny('今 昨 现在 目前 刚 后来 终于 结果 实际 [讲砍]到')
const longAgo = saysAny('去年 前年 (?<!比)上个?(?:周|星期|礼拜|月|学期)(?!的) 小时候 年轻 当[年时] 以前 从前 那时 [\\d一二两三四五六七八九十几]个?[年月周]前')

const deal = '[买抢要收拿借给付订报换签办交还缴充拍修做去发]'
/** How a deal ended, told behind it: 死活没要, 看看就走了 */
const refused = saysAny(
  `[没不别][想能]?${deal}[成上到他她]?[了吧]?$ 舍不得 [买付]不起 拒绝 放弃 没想好 没[决商]定 (?<!没)忍住 算了$ 再说$ 缓缓 再看看 ` +
    '犹豫 考虑 纠结 反悔 取消 删了?$ 走了$ 不让',
)
const accepted = new RegExp(`^.{0,5}(?:${deal}[好完成]?|拿下|没忍住|下单|入手|到[账手])了$`)
/** Even what was bought came back, or isn't paid yet; 烧退了 gives nothing back. */
const undone = saysAny(
  '^[^\\d烧热]{0,8}(?:[退还转]给?我|[退还]回来|退货?|退款)了$ [退还]回去 免了$ 没有?我 再[付给]$ ' +
    '^(?:下个?[周月]|下次|[明后]天|改天|回头).{0,4}[发付还买给订到打转]',
)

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
    const goesOn = !!open.at(-1) && (isBare || isList)
    open.push(isPlan(text) || ((longAgo.test(text) || goesOn) && !today.test(text)))
  }
  const isAsked = /[？?]$/.test(clauses.at(-1)?.text ?? '')
  /** What is told behind a clause of what came of it. */
  let outcome: Outcome
  for (const [at, { text, people, isNamed }] of [...clauses.entries()].reverse()) {
    const isDone = done.test(text)
    const own = outcomeOf(text, people)
    if (outcome === 'accepted') open[at] = false
    else if (outcome === 'undone' || own === 'undone' || ((outcome === 'refused' || isAsked) && !isDone)) open[at] = true
    // 爆米花没买 tells of something else than what cost 79 before it.
    outcome = isNamed ? undefined : (own ?? outcome)
  }
  return open
}

function isPlan(text: string) {
  const words = text.replaceAll(lookalikes, '')
  return unreal.test(words) || moved.test(text) || (planned.test(words) && !done.test(text))
}

type Outcome = 'undone' | 'refused' | 'accepted' | undefined

function outcomeOf(text: string, people: Person[]): Outcome {
  if (undone.test(text) || isTreat(text, people)) return 'undone'
  if (refused.test(text)) return 'refused'
  return accepted.test(text) ? 'accepted' : undefined
}

/** 爸妈帮着交了 */
function isTreat(text: string, people: Person[]) {
  const last = people.at(-1)
  return !!last && !isOurs(last) && /[请付交出单]了?的?$/.test(text.slice(last.end))
}

/** A week or longer; 这周六 and 这个月的房租 are none. */
const period = saysAny(
  '[这本]个?(?:周|星期)(?![二三四五六日天末的]|一(?!共)) [这本]个?(?:礼拜|月|学期|季度)(?!的) [这近][两几三半]个?[年月周] 半个?[年月] ' +
    '今年 全年 累计 [年月周]下来 以来 为止 前前后后',
)
export const isPeriod = (clause: string) => period.test(clause)

/** Whether a clause adds no more than a word or two to its number. */
export const isShort = (clause: string) =>
  !clause.includes('了') && clause.replaceAll(/[\d.\s一二两三四五六七八九十百千万多元块钱才就要]/g, '').length < 3
