import { levelUnits } from '#protocol/level-units.ts'
import { emojiOf, expenseCategories, incomeCategories } from '../../catalogue/money-categories.ts'
import { sumsOfRecord } from '../../limits.ts'
import { withoutAddresses } from '../record-text.ts'
import { clauseEnd, clausesOf } from './clauses.ts'
import { daysBefore } from './days.ts'
import { figuresIn, isTotal } from './figures.ts'
import type { Day, Sum } from './findings.ts'
import type { Unit } from './measures.ts'
import { expenseOf, incomeOf, namesGoods } from './money/category.ts'
import { flowIn } from './money/direction.ts'
import type { People } from './people.ts'
import { Reckoning } from './reckoning.ts'
import type { Value } from './values/names.ts'
import { babys, usual, valueWords } from './values/value-words.ts'

/**
 * What somebody says of a record's numbers, each with the words that say so, and in figures that `Reckoning` understands. Where he
 * says nothing the rules' findings stand.
 */
export interface Told {
  /** The text, in short. */
  of?: string
  /** The text says something else by now: this fills in where the rules find nothing. */
  isOfOthers?: boolean
  sums?: { clause: string; amount: string; category: string; daysAgo: number }[]
  /** Of whoever is named in `who`. */
  values?: { clause: string; who: string; name: string; amount: string }[]
}

type ToldSum = NonNullable<Told['sums']>[number]
type ToldValue = NonNullable<Told['values']>[number]

const outgoing = expenseCategories.map(([name]) => name)
const incoming = incomeCategories.map(([name]) => name)
const unitOf = new Map(
  Object.entries(valueWords).flatMap(([unit, names]) => Object.keys(names).map((name) => [name, unit as Unit] as const)),
)

export const knownNames = { outgoing, incoming, values: [...unitOf.keys()] }

interface Words {
  words: string
  day: Day
  people: People
}

interface Known extends Words {
  /** Whether the rules say that nothing of it has happened. */
  isOpen(quote: string): boolean
}

/**
 * Nothing counts that doesn't stand in the words, that the rules take for a plan, or that nobody here knows: models invent, and
 * phones send what they like. Each comes with what was told of it, cut to what is needed.
 */
export function believe({ sums, values }: Told, about: Words) {
  const known = { ...about, isOpen: openIn(about) }
  const paid = checked(sums, known, sumIn)
  return { sums: paid && countOnce(paid, about.words), values: checked(values, known, valueIn) }
}

/** What stands behind a figure and a blank makes no plan of it: 小衣服199 万一你是妹妹呢 */
function openIn({ words, people }: Words) {
  const open = clausesOf(words, people, namesGoods).filter(({ isOpen }) => isOpen)
  return (quote: string) => open.some(({ text }) => text.includes(quote.split(clauseEnd)[0]!))
}

const partly = /其中|，里面|其余|包括/

/** Some tell parts and their total: 早餐10元，午餐25元，一共35元, or 超市132元，其中牛奶29元 */
function countOnce(sums: Believed<Sum>[], words: string) {
  const split = (text: string) => {
    const named = sums.filter(({ found }) => text.includes(found.clause))
    const [whole, ...parts] = named.toSorted((one, other) => other.found.amount - one.found.amount)
    return { whole, parts, rest: parts.reduce((rest, { found }) => rest - found.amount, whole?.found.amount ?? 0) }
  }
  const { whole, parts, rest } = split(words)
  const isTwice = parts.length > 1 && isTotal(whole!.found.clause) && Math.abs(rest) < 0.001
  const details = words.split('\n').flatMap((line) => (partly.test(line) && split(line).rest >= 0 ? split(line).parts : []))
  return sums.filter((sum) => !details.includes(sum) && !(isTwice && sum === whole))
}

interface Believed<Found, T = ToldSum> {
  told: T
  found: Found
}

type Check<T, Found> = (told: T, about: Known, reckoning: Reckoning) => Believed<Found, T> | undefined

function checked<T extends ToldSum | ToldValue, Found>(list: T[] | undefined, about: Known, check: Check<T, Found>) {
  if (!Array.isArray(list)) return undefined
  const reckoning = new Reckoning(about.words)
  const found = list.slice(0, sumsOfRecord).flatMap((it) => {
    const { clause, amount, ...others } = Object(it) as T
    const told = { ...others, clause: withoutAddresses(String(clause)).trim().slice(0, 200), amount: String(amount).slice(0, 50) } as T
    const parts = partsOf(told.clause)
    const isQuote = parts.length && parts.every((part) => about.words.includes(part))
    return (isQuote && check(told, about, reckoning)) || []
  })
  // Who tells nothing but nonsense doesn't say that there is nothing.
  return found.length || !list.length ? found : undefined
}

/** Quotes may leave something out. */
const partsOf = (quote: string) => quote.match(/[\p{L}\p{N}]+/gu) ?? []

function sumIn({ clause: quote, amount: told, category, daysAgo }: ToldSum, { words, day, people, isOpen }: Known, reckoning: Reckoning) {
  const isIncome = incoming.some((name) => name === category)
  const isKnown = isIncome || outgoing.some((name) => name === category)
  const reckoned = isKnown && reckoning.sum(told, words.indexOf(partsOf(quote)[0]!))
  if (!reckoned) return undefined
  const [clause, before] = statementAt(words, reckoned.at)
  // 去银行取了5000元
  const isOwn = figuresIn(clause).some(({ value, kind }) => kind === 'rest' && value === reckoned.amount)
  const flow = flowOf(clause.includes(quote) ? quote : clause, people)
  if (isOpen(clause) || isOwn || (flow && flow !== (isIncome ? 'in' : 'out'))) return undefined
  const known = (isIncome ? incomeOf : expenseOf)([clause, before])
  const ago = Number.isInteger(daysAgo) && daysAgo > 0 && daysAgo < 31 ? daysAgo : 0
  const sum: Sum = {
    form: isIncome ? 'accounting_income' : 'accounting_expense',
    amount: Math.abs(reckoned.amount),
    category,
    emoji: emojiOf(category as typeof known.category),
    subCategory: known.category === category && known.subCategory !== category ? known.subCategory : '',
    day: daysBefore(day, ago),
    clause,
  }
  return { told: { clause: quote, amount: told, category, daysAgo: ago }, found: sum }
}

/** Which way money goes by the rules. Who 他 is a clause alone doesn't tell. */
const flowOf = (text: string, people: People) =>
  flowIn({ text, people: people.findIn(text).filter(({ isPronoun }) => !isPronoun) })

const statementEnd = new RegExp(`[。！!？?…]|${clauseEnd.source}`, 'u')

/**
 * Whatever is quoted, a sum is known by these words: in them the rules have found it, too, and somebody may have corrected it.
 * Gives what stands before them, too.
 */
function statementAt(words: string, at: number) {
  const begun = words.slice(0, at).split(statementEnd).at(-1)!
  const clause = begun + words.slice(at).split(statementEnd, 1)[0]
  return [clause.trim(), words.slice(Math.max(0, at - begun.length - 12), at - begun.length)] as const
}

/** 又胖了1.3公斤 */
const isDifference = (quote: string, told: string) => /[胖瘦重轻涨长降掉减高低]了$/.test(quote.split(/[\d.]+/.exec(told)?.[0] ?? told)[0]!)

function valueIn({ clause: quote, who, name, amount: told }: ToldValue, { people, isOpen }: Known, reckoning: Reckoning) {
  const unit = unitOf.get(name)
  const whom = String(who ?? '').slice(0, 10)
  const whose = calledBy(people, whom, name)
  if (!unit || whose === undefined || isOpen(quote) || (levelUnits.has(unit) && isDifference(quote, told))) return undefined
  const [least, , most = Infinity] = usual[name] ?? [0, 0]
  const isUsual = (amount: number) => amount > 0 && amount >= least && amount <= most
  const amount = reckoning.value(told, unit, isUsual)
  if (!amount) return undefined
  const found: Value = { name: whose + name, unit, amount }
  return { told: { clause: quote, who: whom, name, amount: told }, found }
}

/** Nothing for strangers. */
function calledBy(people: People, who: string, name: string) {
  const [person] = people.findIn(who)
  return !who || person?.end === who.length ? people.calledBy(person, babys.has(name)) : undefined
}
