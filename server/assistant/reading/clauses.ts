import { followPeople } from './actors.ts'
import {
  decisionIn,
  isMereSum,
  isRefused,
  isDone,
  isEach,
  isLongAgo,
  isNow,
  isToday,
  isPaid,
  isPeriod,
  isPlan,
  isPrice,
  isRate,
  isShort,
} from './happened.ts'
import { isOurs, type People, type Person } from './people.ts'

/**
 * What one statement of a text says, before anybody reads its numbers. It is about whoever stands at its head. A plan
 * holds for its own clause and a bare number behind it, and what was decided on for the last number before it.
 */
export interface Clause {
  text: string
  /** Counts the sentences of a line. */
  sentence: number
  /** What the sentence has said before. */
  lead: string
  people: Person[]
  /** Whoever does or has what it tells; missing where it doesn't say. */
  head?: Person
  /** Whoever acts, even if only named before; we, if missing. */
  subject?: Person
  /** Planned, refused, or long ago: nothing of today. */
  isOpen: boolean
  /** What was proposed there was done after all. */
  isAccepted: boolean
  isDone: boolean
  /** It only adds a number to the clause before it: 想换个手机，5000块 */
  isBare: boolean
  /** A week or longer, whose days were written down before. */
  isLong: boolean
}

const sentence = /[^。！!？?…]+[？?]?/g
/** A comma between digits belongs to the number. */
const comma = /[，；;～~（）()]|,(?!\d{3}(?!\d))|(?<!\d),/

/** The clauses of each line. What a reader knows by name isn't bare. */
export function linesOf(text: string, people: People, isNamed: (text: string) => boolean): Clause[][] {
  const actorsIn = followPeople(people)
  const clausesOf = (words: string, index: number) => {
    const clauses: Clause[] = []
    let isPlanned = false
    let isPast = false
    for (const text of words.split(comma).flatMap((clause) => clause.trim() || [])) {
      const last = clauses.at(-1)
      const isBare = !!last && isShort(text) && !isNamed(text)
      isPlanned =
        isPlan(text) ||
        isBegged(text, last) ||
        isTreatsCost(text, last) ||
        (isBare && isStillOpen(text, last, isPlanned))
      isPast = isLongAgo(text) || (isPast && !last?.text.includes('了') && !isDone(text) && !isToday(text))
      clauses.push({
        ...{ text, sentence: index, ...actorsIn(text, !last), isDone: isDone(text), isBare },
        lead: clauses
          .slice(-3)
          .map((clause) => clause.text)
          .join('，'),
        isOpen: isPlanned || isPast || isOffer(text, last),
        isAccepted: false,
        isLong: isPeriod(text) || (!!last?.isLong && (isBare || /^[一总]共/.test(text))),
      })
    }
    return decide(clauses)
  }
  return text.split(/\r?\n/).map((line) => (line.match(sentence) ?? []).flatMap(clausesOf))
}

/** A price, unless it was paid before: 房租交了，一个月3000元 */
const isOffer = (text: string, last?: Clause) =>
  (isPrice(text) && (!last?.text.includes('了') || last.isOpen)) ||
  (isEach(text) && !!last?.isOpen) ||
  (isRate(text) && (!last || !isPaid(last.text) || last.isOpen))

/** 想换个手机，5000块, or 幸好没买，5000元呢 */
const isStillOpen = (text: string, last: Clause, isPlanned: boolean) =>
  (isPlanned && !isNow(text)) || (isRefused(last.text) && isMereSum(text))

/** 老板买单，花了三千多元 */
const isTreatsCost = (text: string, last?: Clause) =>
  !!last && isTreat(last) && isMereSum(text.replace(/^(?:一共|总共)?花了/, ''))

/** 妈妈，给我两块钱买糖 */
const isBegged = (text: string, last?: Clause) =>
  /^(?:再|快)?[给借]我(?!.*了)/.test(text) && !!last?.people.some(({ end }) => end === last.text.length)

const treats = /^(?:.{0,3}(?:[请付交掏出]|买单|结账|买的单)了?的?[客钱]?|的)$/
/** 爸妈帮着交了 */
function isTreat({ text, people }: Clause) {
  const last = people.at(-1)
  return !!last && !isOurs(last) && !text.includes('剩') && treats.test(text.slice(last.end))
}

/** 课题组出 */
const isRefunded = ({ text, people }: Clause) =>
  /^[^\d没剩]{2,5}(?:报销|出|买单)[的了]?$/.test(text) && !people.some(isOurs)

const hasNumber = /[\d一二两三四五六七八九十百千万]/

/** A question holds for all that isn't done. */
function decide(clauses: Clause[]) {
  const isAsked = /[？?]$/.test(clauses.at(-1)?.text ?? '')
  let next: ReturnType<typeof decisionIn>
  for (const clause of clauses.toReversed()) {
    const decision = isTreat(clause) || isRefunded(clause) ? 'refused' : decisionIn(clause.text)
    const isRefused = decision === 'refused' || next === 'undone' || (next === 'refused' && !isPaid(clause.text))
    clause.isAccepted = next === 'accepted'
    clause.isOpen = isRefused || (clause.isOpen && !clause.isAccepted) || (isAsked && !clause.isDone)
    next = decision ?? (hasNumber.test(clause.text) ? undefined : next)
  }
  return clauses
}
