import type { Clause } from '../clauses.ts'
import { headOf, isOurs, isQuote, type People, type Person } from '../people.ts'

const hand = '[给发包塞转打寄汇奖还退找]'
/** What stands before whoever receives something. */
const givenTo = new RegExp(`(?:[给还找退赔往]了?|${hand}给)$`)
const toSomebody = /给[^了的\s\d一二三四五六七八九十]/
const handsOver = new RegExp(`^(?:来\\S{0,8}?)?(?!还我)[^买卖花付做理，]{0,4}?${hand}(?!让)`)
/** 给了2000元让我们买空调 */
const handsMoney = new RegExp(`[给发塞转打汇还]了?\\s*[\\d一二两三四五六七八九十¥]`)

const toHelpers = /(?:阿姨|保姆|月嫂|钟点工|保洁|司机|师傅|员工|工人|育儿嫂).{0,5}(?:工资|薪水|奖金|红包)|(?:老板|师傅|司机|医生|摊主|店家?).{0,4}收(?!到)/
const earned =
  /收(?:到|入|益|了(?!我)|[房租款礼])|领[了到取]|[到入进]账|[赚挣]|卖(?:[了掉出得]|.{1,6}得)|退(?:款|了|回|货)|返现|报销|(?:医保|保险|公司|单位)报|中[奖了]|利息|分[红到]|奖学金|稿费|提取|[拿抢捡]到(?=.{0,2}(?:\d|红包|奖|工资|钱))|抢了|补贴|赢了|实发|赔了?我|[向跟找问].{1,4}借|(?:客户|对方|租客|买家).{0,4}付/
const spent = /花[了掉费]|[买付交充缴捐罚租请]|消费|支出|掏|垫|拿下|入手|还(?:了|款)?(?:信用卡|花呗|房贷|车贷|贷款)|随礼|随了|份子|礼金|收了我/
const wages = /工资(?!卡)|加班费|薪水|薪资|月薪|奖金|年终奖|津贴|低保|养老金|退休金/
const gifts = /红包|压岁钱|生活费|零花钱/g

const gains = '赚|挣|亏|流水|收入|提成|分红|补偿'
/** Whoever does one of these deals with his own money. */
const deals = new RegExp(`[买卖换花盖送租]|装修|首付|月供|贷款|彩礼|炒股|到手|中了|${gains}|${wages.source}`)
const earns = new RegExp(`${gains}|${wages.source}`)
/** Of those who serve or pay us: whatever else they do is our affair. */
const ownDeals = new RegExp(`^[^让叫]{0,6}(?:买(?!.送)|首付|中了|${gains})`)
/** 外婆生日 tells what we paid for. */
const occasion = /生日|结婚|婚礼|满月|百日|住院|手术|看病|搬家|聚会|聚餐|(?<![后本原起出])来/

/** 给我买了双鞋 brings no money. */
const inKind = /[买做带订换]|寄(?!了?[\d一二两三四五六七八九十百千万]+[元块])/

const isOther = (person?: Person) => person?.circle === 'relative' || person?.circle === 'stranger'
const isGiven = (text: string, { start }: Person) => givenTo.test(text.slice(Math.max(0, start - 3), start))

/** Whether it is money that neither leaves nor reaches the household; the topic is whoever was spoken of before. */
export function staysOutside({ text, people, head, isDone }: Clause, topic?: Person) {
  const receiver = people.find((person) => isGiven(text, person))
  const isMoney = !inKind.test(text.slice(receiver?.end))
  if (isQuote(text, people) || (isMoney && isBetweenSpouses(head, receiver))) return true
  if (!head) return isOther(topic) && earns.test(text)
  const told = text.slice(head.end)
  if (head.circle === 'helper') return ownDeals.test(told)
  if (!isOther(head) || occasion.test(told) || (receiver && isOurs(receiver) && isMoney)) return false
  const isHandedOver = handsMoney.test(told) || (isMoney && handsOver.test(told))
  if (isHandedOver) return earns.test(told) || (!!receiver && !isOurs(receiver))
  return isDone || deals.test(told)
}

const isBetweenSpouses = (giver?: Person, receiver?: Person) =>
  giver?.circle === 'spouse' ? receiver?.circle === 'writer' : receiver?.circle === 'spouse' && !isOther(giver)

/** Nothing but a sum, and perhaps who gave or got it: 舅舅666元 */
export function isSumAlone(words: string, people: People) {
  const from = people.findIn(words).at(-1)?.end ?? 0
  return /^家?\s*[¥￥]?[\d.,一二两三四五六七八九十百千万元块钱毛角]+$/.test(words.slice(from)) && !/给/.test(words)
}

/** Whether the words up to a sum tell of money that came in; undefined if they don't say. */
export function isReceived(words: string, people: People): boolean | undefined {
  if (toHelpers.test(words) || /[买花]|[自实]付|自己[付掏出]|[运邮]费|手续费/.test(words)) return false
  const named = people.findIn(words)
  const receiver = named.find((person) => isGiven(words, person))
  const giver = headOf(words, named)
  if (giver && giver.circle !== 'writer' && handsOver.test(words.slice(giver.end)))
    return receiver ? isOurs(receiver) : !toSomebody.test(words)
  if (earned.test(words) || wages.test(words)) return true
  if (spent.test(words)) return false
  if (receiver?.circle === 'writer') return true
  // A gift was received unless somebody gave it: 生日红包, but 给侄子包了红包.
  const besides = words.replaceAll(gifts, '')
  return besides === words ? undefined : !/[给包发塞送转]/.test(besides)
}
