import { headOf, type People, type Person } from './people.ts'

/** What one statement of a text says, before anybody reads its numbers. */
export interface Clause {
  text: string
  /** Counts the sentences of a line. */
  sentence: number
  /** What the sentence has said before. */
  lead: string
  people: Person[]
  /** Whoever does or has what it tells; missing where it doesn't say. */
  head?: Person
  /** Planned, wished, refused, or long ago: nothing of today. */
  isOpen: boolean
  /** It says what somebody has done, not only that something is different now. */
  isDone: boolean
  /** It only adds a number to the clause before it: 想换个手机，5000块 */
  isBare: boolean
  /** A week or longer, whose days were written down before. */
  isLong: boolean
}

/** 了 within a clause tells what is done; at its end it only says that something is different now. */
const done = /(?<![为除忘极])了(?!$|[吧吗呢？?”"])/
const never = /如果|要是(?!不是)|假如|万一|差一?点|听说|据说|梦[见到]|算下来|相当于|汇率|票房|[房油]价|提醒[我自]|忘[了记]?[交付还给买喝吃]/
const planned = new RegExp(
  '(?<![没冥理思感幻])想(?![不想念起])|(?<![主重只])要(?!不是|么|紧)|打算|计划(?!外)|准备|希望|争取|建议|推荐|应该|' +
    '必须|可以|本来|原本|目标|预计|看[中上]|看到[一有]|(?<![原折特])价\\D{0,3}\\d|记得|舍不得|还没|再买|让我|最好|至少|' +
    '(?<![特分个级性区])别(?![人墅的处])|每[天周月晚]|(?<![第今新])一(?:天|年|个月)(?!的)|[明后]天(?!的)|下个?(?:周|星期|月)(?!的)',
)
/** 没喝够8杯水 */
const missed = /[没未](?!变|怎么)[^了\d]{0,3}?[\d一二两三四五六七八九十半]/
const longAgo =
  /(?<!比)(?:去年|前年|上个?(?:周|星期|礼拜|月|学期)|小时候|当年|以前|从前|那时候?|[几\d一二两三四五六七八九十]个?[年月周]前)(?!的)/
const today = /今天|现在|刚/
const long = /(?:[这本]个?(?:周|星期)(?![一二三四五六日天末](?!共))|[这本]个?(?:礼拜|月|学期|季度)|今年|全年|累计|[这近][两几三半]个?[年月周]|半个?[年月]|[年月周]下来|以来|为止|已经花)(?!的)/
const now = /(?:现在|今[天年]|目前|实际)[是为有只才]?[\d一二两三四五六七八九十]|结果|终于/

/** 拍了, but 太贵了 adds nothing. */
const tellsMore = /(?<!太.{1,3}|[算够])了/

/** Said of the sum before it: 妈妈塞给我500块，我死活没要 */
const refused = new RegExp(
  '^(?:我们?|[他她]|最后|还是|死活|坚决|太贵了?|[也都就但先]|想想|后来|当然|直接)*' +
    '(?:[没不别](?:能|想|有|敢|好意思)*(?:舍得)?(?:[要买收拿借给付订报换签抢办谈]|同意|答应|舍得|下手|下单)[成上他她]?了?|' +
    '舍不得.?|拒绝了?|放弃了?|忍住了?|算了|缓缓|再说|还?在?犹豫|考虑.*)吧?$',
)
/** Just as short, it says that the sum before it was paid: 活动价129元，就买了一套 */
const accepted = /^(?:我|[也都就]|还是|果断|咬牙|最后|终于|马上|当场)*(?:[买要]了|拿下|下单|入手)了?(?:一.)?$/
const asked = /[？?]$/
const hasNumber = /[\d一二两三四五六七八九十百千万]/
/** 妈妈，给我两块钱买糖 */
const begs = /^(?:再|快)?[给借]我(?!.*了)/

const sentence = /[^。！!？?…]+[？?]?/g
/** A comma between digits belongs to the number. */
const comma = /[，；;～~（）()]|,(?!\d{3}(?!\d))|(?<!\d),/

/** The clauses of each line. What a reader knows by name isn't bare. */
export function linesOf(text: string, people: People, isNamed: (text: string) => boolean): Clause[][] {
  const peopleIn = followPronouns(people)
  const clausesOf = (words: string, index: number) => {
    const clauses: Clause[] = []
    let isPlanned = false
    for (const text of words.split(comma).flatMap((clause) => clause.trim() || [])) {
      const last = clauses.at(-1)
      const found = peopleIn(text)
      const isDone = done.test(text)
      const isBare = !!last && !tellsMore.test(text) && !isNamed(text)
      isPlanned = tellsPlan(text, last) || (isPlanned && isBare && !now.test(text))
      clauses.push({
        ...{ text, sentence: index, people: found, head: headOf(text, found), isDone, isBare },
        lead: clauses.slice(-3).map((clause) => clause.text).join('，'),
        isOpen: isPlanned || (longAgo.test(text) && !today.test(text)),
        isLong: (long.test(text) && !text.includes('第')) || (isBare && last.isLong),
      })
    }
    return decide(clauses)
  }
  return text.split(/\r?\n/).map((line) => (line.match(sentence) ?? []).flatMap(clausesOf))
}

/** 他 and 她 are whoever was named before. */
function followPronouns(people: People) {
  let named: Person | undefined
  return (clause: string) =>
    people.findIn(clause).map((person) => {
      if (person.isPronoun && named) return { ...named, start: person.start, end: person.end }
      if (person.circle !== 'writer') named = person
      return person
    })
}

function tellsPlan(text: string, last?: Clause) {
  const isBegged = begs.test(text) && !!last?.people.some(({ end }) => end === last.text.length)
  return isBegged || never.test(text) || missed.test(text) || (planned.test(text) && !done.test(text))
}

/** What was decided holds for the last number before it, a question for all that isn't done. */
function decide(clauses: Clause[]) {
  const isAsked = asked.test(clauses.at(-1)?.text ?? '')
  let decision: 'refused' | 'accepted' | undefined
  for (const clause of clauses.toReversed()) {
    const { text, isDone } = clause
    const isRefusal = refused.test(text)
    clause.isOpen = isRefusal || decision === 'refused' || (clause.isOpen && decision !== 'accepted') || (isAsked && !isDone)
    if (isRefusal) decision = 'refused'
    else if (accepted.test(text)) decision = 'accepted'
    else if (hasNumber.test(text)) decision = undefined
  }
  return clauses
}
