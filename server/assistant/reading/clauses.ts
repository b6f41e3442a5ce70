import { decisionIn, isMereSum, isRefused, isDone, isLongAgo, isNow, isToday, isPaid, isPeriod, isPlan, isPrice, isShort } from './happened.ts'
import { headOf, isOurs, type People, type Person } from './people.ts'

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
  const peopleIn = followPeople(people)
  const clausesOf = (words: string, index: number) => {
    const clauses: Clause[] = []
    let isPlanned = false
    let isPast = false
    for (const text of words.split(comma).flatMap((clause) => clause.trim() || [])) {
      const last = clauses.at(-1)
      const actors = peopleIn(text, !last)
      const isBare = !!last && isShort(text) && !isNamed(text)
      const isOffer = isPrice(text) && !(last?.text.includes('了') && !last.isOpen)
      isPlanned = isPlan(text) || isOffer || isBegged(text, last) || (isPlanned && isBare && !isNow(text)) || (isBare && isRefused(last.text) && isMereSum(text))
      isPast = isLongAgo(text) || (isPast && !last?.text.includes('了') && !isDone(text) && !isNow(text) && !isToday(text))
      clauses.push({
        ...{ text, sentence: index, ...actors, isDone: isDone(text), isBare },
        lead: clauses.slice(-3).map((clause) => clause.text).join('，'),
        isOpen: isPlanned || isPast,
        isLong: isPeriod(text) || (isBare && last.isLong),
      })
    }
    return decide(clauses)
  }
  return text.split(/\r?\n/).map((line) => (line.match(sentence) ?? []).flatMap(clausesOf))
}

/** 他 and 她 are whoever was named before, and 自己 is whoever acts. Somebody acts until others do. */
function followPeople(people: People) {
  let named: Person | undefined
  let actor: Person | undefined
  return (text: string, isNew: boolean) => {
    if (isNew) actor = undefined
    const acting = people.findIn(text).filter(({ start }) => !/[比过]/.test(text[start - 1] ?? ''))
    const found = acting.map((person) => {
      const meant = person.circle === 'writer' ? actor : named
      if (person.isPronoun && meant) return { ...meant, start: person.start, end: person.end }
      if (person.circle !== 'writer') named = person
      return person
    })
    const head = headOf(text, found)
    const isUs = found.some(({ circle }) => circle === 'writer')
    const subject = isUs || head?.circle === 'helper' ? undefined : (head ?? (found.length ? undefined : actor))
    actor = turnsToUs.test(text) ? undefined : subject
    return { people: found, head, subject }
  }
}

/** Whoever celebrates, sleeps, is away, makes noise or does something for us leaves the next deed to us. */
const turnsToUs = /睡|上[班学]|出[差门]|不在|呼噜|[吵闹哭来聚]|走了|生(?=了?[孩娃二])|嫁|娶|生日|结婚|满月|寿|去世|住院|[请叫喊约煮炖买寄给塞送]|做.{0,4}[饭菜肉汤]/

/** 妈妈，给我两块钱买糖 */
const isBegged = (text: string, last?: Clause) =>
  /^(?:再|快)?[给借]我(?!.*了)/.test(text) && !!last?.people.some(({ end }) => end === last.text.length)

/** 学费5800元，爸妈帮着交了 */
const isTreat = ({ text, people }: Clause) => {
  if (text.includes('剩')) return false
  const last = people.at(-1)
  return (
    (/^[^\d没]{2,5}(?:报销|出|买单)[的了]?$/.test(text) && !people.some(isOurs)) ||
    (!!last && !isOurs(last) && /^.{0,3}(?:(?:[请付交掏出]|买单|结账|买的单)了?的?[客钱]?|的)$/.test(text.slice(last.end)))
  )
}

const hasNumber = /[\d一二两三四五六七八九十百千万]/

/** A question holds for all that isn't done. */
function decide(clauses: Clause[]) {
  const isAsked = /[？?]$/.test(clauses.at(-1)?.text ?? '')
  let next: ReturnType<typeof decisionIn>
  for (const clause of clauses.toReversed()) {
    const decision = isTreat(clause) ? 'refused' : decisionIn(clause.text)
    const isRefused = decision === 'refused' || next === 'undone' || (next === 'refused' && !isPaid(clause.text))
    clause.isOpen = isRefused || (clause.isOpen && next !== 'accepted') || (isAsked && !clause.isDone)
    next = decision ?? (hasNumber.test(clause.text) ? undefined : next)
  }
  return clauses
}
