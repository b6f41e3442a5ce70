export interface Clause {
  text: string
  /** Counts the sentences of a line. */
  sentence: number
  /** What the sentence has said before. */
  lead: string
  /** It asks, wishes or tells of others: nothing has happened. */
  isOpen: boolean
}

/** Said of what the sentence has named before, too: 要1999元，舍不得买 */
const takesBack = /[？?]$|想.{0,6}[买换]|[想要]卖|舍不得|没买|(?:[明后]天|下个?[周月])要[交付买还]/
const open =
  /想每天|希望|争取|打算|计划(?!外)|准备[买花换]|如果|要是|假如|[明后]天[再才]?[要交付还买]|差点[花买]|下个?[周月]要|记得|别忘|提醒我|听说|据说|梦[见到]|小时候|当年|目标|算下来|相当于|汇率|票房|[房油]价/
const hasHappened = /了/
/** 妈妈，给我两块钱买糖 */
const called = /(?:^|[：:“"])[^：:“"]{0,2}[爸妈爷奶公婆姥姑姨舅叔伯哥姐]$/
const asks = /^(?:再|快)?[给借]我(?!.*了)/

const sentence = /[^。！!？?…]+[？?]?/g
/** A comma between digits belongs to the number. */
const comma = /[，；;～~（）()]|,(?!\d{3}(?!\d))|(?<!\d),/

export const linesOf = (text: string) => text.split(/\r?\n/).map(clausesOf)

const clausesOf = (line: string): Clause[] => (line.match(sentence) ?? []).flatMap(clausesOfSentence)

function clausesOfSentence(words: string, index: number): Clause[] {
  const clauses = words.split(comma).flatMap((clause) => clause.trim() || [])
  const isAsked = (place: number) => asks.test(clauses[place]!) && called.test(clauses[place - 1] ?? '')
  const isTakenBack = clauses.map((clause, place) => takesBack.test(clause) || isAsked(place))
  const isLeftOpen = clauses.map((clause, place) => isTakenBack[place]! || open.test(clause))
  const firstOpen = isTakenBack.includes(true) ? 0 : isLeftOpen.indexOf(true)
  return clauses.map((text, place) => ({
    text,
    sentence: index,
    lead: clauses.slice(Math.max(0, place - 3), place).join('，'),
    isOpen: isLeftOpen[place]! || (firstOpen >= 0 && place >= firstOpen && !hasHappened.test(text)),
  }))
}
