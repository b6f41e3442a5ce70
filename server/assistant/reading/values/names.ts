import { levelUnits } from '#protocol/level-units.ts'
import type { Clause } from '../clauses.ts'
import type { Measure, Unit } from '../measures.ts'
import { Vocabulary, wordsOf } from '../vocabulary.ts'
import { isFiller, leastOfAdults, lookalikes, usual, valueWords } from './value-words.ts'

export interface Value {
  name: string
  unit: Unit
  amount: number
}

/** With how far behind the number its name ends. */
interface Found extends Value {
  reach?: number
}

type Meaning = Partial<Record<Unit, string>>
const meanings = new Map<string, Meaning>()
for (const [unit, names] of Object.entries(valueWords))
  for (const [word, name] of wordsOf(names)) meanings.set(word, { ...meanings.get(word), [unit]: name })
for (const word of lookalikes) meanings.set(word, {})
const known = new Vocabulary([...meanings])

export const namesValue = (text: string) => known.findIn(text).some(({ meaning }) => Object.keys(meaning).length)
/** Where the last name of a value in one of these units ends; 0 if there is none. */
export const endOfValue = (text: string, units: Unit[]) =>
  known.findIn(text).findLast(({ meaning }) => units.some((unit) => meaning[unit]))?.end ?? 0

/** How far before a number it is told what the number means. */
const near = 40

/** What a number in a clause measures: by the words since the last one, those behind it, or what was said before. */
export function nameOf(measure: Measure, clause: Clause, from: number, topic?: Value): Found | undefined {
  const { text, lead, people, subject, patient, child } = clause
  const own = text.slice(Math.max(from, measure.start - near), measure.start)
  const next = text.slice(measure.end)
  if (isLimit.test(next) || isLost.test(own)) return undefined
  const named = people.findLast(({ start, end }) => end <= measure.start && start >= measure.start - own.length)
  const rest = named ? own.slice(0, named.start - measure.start) + text.slice(named.end, measure.start) : own
  const before = `${lead}，${text.slice(0, from)}${rest}`.slice(-near)
  const goesOn = () => {
    if (!isFiller(rest) && !/[降升退涨]到$/.test(rest)) return undefined
    const known = nameBefore(measure, before) ?? (topic && fit({ [topic.unit]: topic.name }, measure))
    if (known && (levelUnits.has(known.unit) || ends.test(next))) return known
    if (!ends.test(next)) return undefined
    return ownMeasure(measure, before, !!(named ?? patient), !!child)
  }
  const isChilds = (subject ?? child)?.circle === 'child'
  const found =
    nameBefore(measure, rest) ?? nameBehind(measure, own, next) ?? goesOn() ?? (isChilds ? milkIn(measure, rest, next) : undefined)
  return found && isValue(measure, found) ? found : undefined
}

/** 8000步以上, 5公里没跑完, 一杯没喝, 3到5公里 */
const isLimit = /^(?:以[上下内]|[都也还]?没\S?[到够完成好喝]|\s*[到至~x×*-]\s*\d|外卖)/

/** Time that went by with nothing, and what each of several was. */
const isLost = /(?:冲了?|等|堵|排队|休息|迟到|[每各])[^，\d]{0,3}$|[x×*]\s*$/

/** 瘦了62公斤 is a weight, 瘦了2公斤 none. */
function isValue({ kind }: Measure, { name, unit, amount }: Value) {
  if (kind === 'change') return amount >= (leastOfAdults[name] ?? Infinity)
  return levelUnits.has(unit) || (kind !== 'rest' && kind !== 'pause' && kind !== 'score')
}

/** The nearest name that goes with the unit. */
function nameBefore(measure: Measure, told: string): Found | undefined {
  for (const { word, meaning, end } of known.findIn(told).reverse()) {
    const between = told.slice(end)
    // 奶粉 258
    const isPrice = /[花付买]/.test(between) || (word === '奶粉' && measure.bare! > 250)
    const found = fit(meaning, isPrice ? { ...measure, bare: undefined } : measure)
    if (!Object.keys(meaning).length) return undefined
    if (found && (levelUnits.has(found.unit) ? isLevel(between) : !interruption.test(between))) return found
  }
  return undefined
}

/** Whoever did something else in between spent the time on that. */
const interruption = /[后前完再没和比店趟充修]|\p{L}{2}吃|(?<!差)不|接着/u

/** What is measured stays the same until something else is: 体温38度6，吃了药，下午37度2 */
const isLevel = (between: string) => isFiller(between.split('，').at(-1)!) || /^[^，\d]{0,4}[到剩]$/.test(between)

function fit(meaning: Meaning, { amounts, bare }: Measure): Found | undefined {
  for (const [unit, name] of Object.entries(meaning) as [Unit, string][]) {
    const [least, usualMost, most = Infinity] = usual[name] ?? [0, 0]
    const amount = amounts[unit] ?? (bare && bare <= usualMost ? bare : 0)
    if (amount && amount >= least && amount <= most) return { name, unit, amount }
  }
  return undefined
}

/** 8杯水, 40分钟跑步, 开了3小时的会, 做了一小时饭 */
function nameBehind(measure: Measure, own: string, next: string): Found | undefined {
  const verb = /(\p{L})了$/u.exec(own)?.[1] ?? ''
  for (const words of [next.slice(0, 8), verb && verb + next.slice(0, 1)]) {
    const [{ meaning = {}, start = 0, end = 0 } = {}] = known.findIn(words)
    const found = start <= 2 && !/[后前就才再，]/.test(words.slice(0, start)) && fit(meaning, { ...measure, bare: undefined })
    if (found && !levelUnits.has(found.unit)) return { ...found, reach: end }
  }
  return undefined
}

/** A child drinks milk, unless it is said what else: 醒来喝了90, 10点 120ml, 又补了30ml */
function milkIn({ amounts, bare = 0 }: Measure, own: string, next: string): Found | undefined {
  const [, verb] = /([喝喂补加])了?\s*$/.exec(own) ?? []
  const amount = amounts.ml ?? (/[喝喂]/.test(verb ?? '') ? bare : 0)
  const isMilk = amount >= 30 && amount <= 300 && (verb || isFiller(own))
  const isOther = next.startsWith('奶瓶') || otherDrinks.test(own + next.slice(0, 4))
  return isMilk && !isOther ? { name: '喝奶', unit: 'ml', amount } : undefined
}
const otherDrinks = /[水药汤粥糊汁露浆饮液茶]/

const ends = /^(?:[了啦呢吧啊整]|左右)?\s*(?:$|[\d第+、]|一次)/
const isWeighed = /(?:[称秤量早]|空腹)[^，\d]*$/

/** 我65公斤, 宝宝38度5 and 早上62公斤, but not 称了两斤肉 */
function ownMeasure({ amounts, bare = 0 }: Measure, told: string, isAbout: boolean, isChilds: boolean): Found | undefined {
  // 早上37.2 中午37.8
  const fever = (isAbout || isChilds) && bare > 36 && bare % 1 ? bare : 0
  const { 步: steps = 0, '℃': heat = fever, kg = 0, cm = 0 } = amounts
  if (steps >= 500) return { name: '步数', unit: '步', amount: steps }
  // No weather is told in tenths.
  if (heat > 35 && heat < 42 && (heat % 1 || isAbout)) return { name: '体温', unit: '℃', amount: heat }
  if (!isAbout && !isWeighed.test(told)) return undefined
  if (kg >= 2 && kg <= 200) return { name: '体重', unit: 'kg', amount: kg }
  return cm >= 40 && cm <= 210 ? { name: '身高', unit: 'cm', amount: cm } : undefined
}
