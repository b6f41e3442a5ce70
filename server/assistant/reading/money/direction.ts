import { isFeast, isOccasion } from '../actors.ts'
import type { Clause } from '../clauses.ts'
import { headOf, isOther, isOurs, type Person } from '../people.ts'
import { lastEarnings, namesGoods } from './category.ts'
import { gifts, lastDeal, payers, wages } from './deals.ts'

/** Whether money leaves the household, reaches it, or only goes from others to others. */
export type Flow = 'in' | 'out' | 'elsewhere'

/** Words and who is named in them. */
export type Told = Pick<Clause, 'text' | 'people'>

export const receives = /(?:[给还退赔付送借奖转塞][了过]?|奖励了?)$/

/** Which way money goes by the last deal in these words; undefined if they tell of none. `guest` was named before. */
export function flowIn({ text, people }: Told, actor?: Person, guest?: Person): Flow | undefined {
  const deal = lastDeal(text)
  const head = headOf(text, people)
  if (!deal) return flowOfNoun(text, head ?? actor)
  const { verb, kind } = deal
  if (kind === 'costs') return 'out'
  // 同事结婚随了600元
  const isAside = head && isOther(head) && isOccasion(text)
  // 客人定了蛋糕，付了300元, or 师傅修了电视，收了80元
  const servant = guest?.circle === 'helper' ? guest : undefined
  const doer = isAside ? undefined : (head ?? servant ?? (kind === 'spends' ? undefined : actor))
  if (kind === 'gives') {
    const giver = doer ?? guest
    const receiver = people.find(({ start }) => receives.test(text.slice(0, start)))
    // 小姑子生孩子，公公给她包了1000元: nobody gives himself.
    if (doer === head && head !== receiver && isOther(head) && isSame(head, receiver)) return 'elsewhere'
    return flowBetween(isSame(giver, receiver) ? undefined : giver, receiver, verb, text)
  }
  if (isOther(doer)) return 'elsewhere'
  if (doer?.circle !== 'helper') return kind === 'gains' ? 'in' : 'out'
  return payers.test(doer.name) ? (/[付交充缴]/.test(verb) ? 'in' : 'elsewhere') : 'out'
}

const isSame = (one?: Person, other?: Person) => one?.name === other?.name && one?.circle === other?.circle

/** One household has one purse, but what grown children give counts, and so does a child's pocket money. */
function flowBetween(giver: Person | undefined, receiver: Person | undefined, verb: string, text: string): Flow {
  const isFromUs = !giver || isOurs(giver)
  // 朋友借了我500元 may be either.
  if (verb === '借' && !/借(?:给|了[他她])/.test(text)) return 'elsewhere'
  if (!receiver) {
    if (isOther(giver) && (wages.test(text) || verb === '赔')) return 'elsewhere'
    return !isFromUs || verb === '退' || wages.test(text) ? 'in' : 'out'
  }
  if (!isOurs(receiver)) return isFromUs ? 'out' : 'elsewhere'
  if (!isFromUs) return 'in'
  if (receiver.circle === 'child') return 'out'
  return giver?.circle === 'spouse' || receiver.circle === 'spouse' ? 'elsewhere' : 'in'
}

function flowOfNoun(words: string, owner?: Person): Flow | undefined {
  if (!wages.test(words) && !gifts.test(words)) return undefined
  return owner?.circle === 'helper' && wages.test(words) && !payers.test(owner.name) ? 'out' : 'in'
}

/** The nearest words that tell which way money goes; what was bought was paid. */
export function flowOf(own: Told[], about: Clause[], { subject }: Clause): Flow | undefined {
  const [last] = about
  // 舅舅来看宝宝，给了800元, or 旧电视卖给收废品的，给了30元
  const buyer = last?.text.includes('卖') ? last.people.at(-1) : undefined
  const giver = buyer ?? (isFeast(last?.text ?? '') ? undefined : about.find(({ head }) => head)?.head)
  return (
    own.values().map((told) => flowIn(told, subject, giver)).find((flow) => flow) ??
    flowOfThings(own[1]!) ??
    about.values().map((clause) => flowIn(clause)).find((flow) => flow)
  )
}

const flowOfThings = ({ text }: Told) => (namesGoods(text) || text.includes('费') ? 'out' : lastEarnings(text) && 'in')
