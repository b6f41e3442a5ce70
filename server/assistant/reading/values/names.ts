import { levelUnits } from '#protocol/level-units.ts'
import type { Clause } from '../clauses.ts'
import type { Measure, Unit } from '../measures.ts'
import type { Person } from '../people.ts'
import { Vocabulary, wordsOf } from '../vocabulary.ts'
import { isFiller, usual, valueWords } from './value-words.ts'

export interface Value {
  name: string
  unit: Unit
  amount: number
}

interface Found extends Value {
  /** Where its name ends: before the number, or how far behind it. */
  end: number
  reach: number
}

const vocabularies = Object.entries(valueWords).map(([unit, names]) => ({
  unit: unit as Unit,
  known: new Vocabulary(wordsOf(names)),
}))

export const namesValue = (text: string) => vocabularies.some(({ known }) => known.isIn(text))

/** How far before a number it is told what the number means. */
const near = 40

/** What a number in a clause measures, by the words since the last one, those behind it, or what was said before. */
export function nameOf(
  measure: Measure,
  { text, lead }: Clause,
  from: number,
  people: Person[],
  patient?: Person,
): Found | undefined {
  const own = text.slice(Math.max(from, measure.start - near), measure.start)
  const next = text.slice(measure.end)
  if (none.test(text.slice(measure.start))) return undefined
  if (/^(?:以[上下内]|[都还]?没\S?[到够完成好]|\s*[到至~-]\s*\d)/.test(next)) return undefined
  const named = people.findLast(({ start }) => start >= measure.start - own.length)
  const besides = named ? own.slice(0, named.start - measure.start) + text.slice(named.end, measure.start) : own
  const isWeighed = /[称秤量早]|空腹/.test(own) || isFiller(weighed.exec(lead)?.[1] ?? '-')
  const found = nameBefore(measure, own) ?? nameBehind(measure, own, next)
  const rest = withoutVerb(besides, lead)
  if (found || !isFiller(rest)) return found && !isDifference(found, own) ? found : undefined
  const isAlone = isFiller(besides) && ends.test(next)
  return (
    nameBefore(measure, `${from ? '' : lead}，${text.slice(0, from)}${rest}`.slice(-near)) ??
    (isAlone ? ownMeasure(measure, named ?? patient, isWeighed) : undefined)
  )
}

/** 一杯没喝 */
const none = /^一[^，\d]{1,3}[都也]?没/

/** 去爬山，爬了3个小时; 心率110，歇会降到85 */
const withoutVerb = (own: string, lead: string) =>
  own
    .replace(/^.*[降升退涨回]到$/, '')
    .replace(/(\p{L})[了到]$/u, (all, verb: string) => (lead.includes(verb) ? '' : all))

/** 比昨天重了1公斤, 多走了2000步 */
const isDifference = ({ unit }: Found, own: string) => (levelUnits.has(unit) ? change : surplus).test(own)
const change = /(?:[重轻高矮胖瘦低降升涨减增长掉加多少]了|比[^，]{1,8}[重轻高矮胖瘦低])\s*$/
const surplus = /比[^，]{1,8}[多少]\S?了?\s*$/

/** Whoever did something else in between spent the time on that. */
const interruption = /[后前完再没和比店趟]|(?<!差)不|回来|然后|接着/

/** What is measured stays the same until something else is: 体温38度6，吃了药，下午37度2 */
function isNewer(between: string, hasUnit: boolean) {
  const now = between.lastIndexOf('，')
  const isSure = hasUnit || now === between.indexOf('，') || /[\d量测查称]/.test(between)
  return now >= 0 && isSure && isFiller(between.slice(now))
}

/** The nearest name that goes with the unit. */
function nameBefore(measure: Measure, told: string): Found | undefined {
  const found = vocabularies.flatMap(({ unit, known }) => {
    const { meaning: name = '', end = 0 } = known.findIn(told).at(-1) ?? {}
    const amount = name && amountOf(name, unit, measure)
    if (!amount) return []
    const between = told.slice(end)
    const isLevel =
      isFiller(between) || /^[^，\d]{0,4}[到剩]$/.test(between) || isNewer(between, measure.amounts[unit] !== undefined)
    const fits = levelUnits.has(unit) ? isLevel : !interruption.test(between)
    return fits ? { name, unit, amount, end, reach: 0 } : []
  })
  return found.sort((one, other) => other.end - one.end)[0]
}

function amountOf(name: string, unit: Unit, { amounts, bare }: Measure) {
  const [least, usualMost, most = Infinity] = usual[name] ?? [0, 0]
  const amount = amounts[unit] ?? (bare && bare <= usualMost ? bare : 0)
  return amount >= least && amount <= most ? amount : 0
}

/** 8杯水, 40分钟跑步, 开了3小时的会 */
function nameBehind({ amounts }: Measure, before: string, next: string): Found | undefined {
  for (const { unit, known } of vocabularies) {
    const amount = levelUnits.has(unit) ? undefined : amounts[unit]
    const { meaning: name, start = 0, end = 0 } = (amount && known.findIn(next.slice(0, 8))[0]) || {}
    const isNext = start <= 2 && !/[后前就才再，]/.test(next.slice(0, start))
    if (amount && name && isNext) return { name, unit, amount, end: 0, reach: end }
  }
  return undefined
}

const bodily = { kg: '体重', cm: '身高', '℃': '体温' } as const
/** 先称了下, but not 老母猪称了 */
const weighed = /(?:^|，)([^，]*?)一?[称秤][^，\d]*$/
const ends = /^(?:了|啦|呢|整|左右)?\s*$/

/** 我65公斤, 宝宝38度5 and 早上62公斤, but not 称了两斤肉 */
function ownMeasure({ amounts }: Measure, who: Person | undefined, isWeighed: boolean) {
  if (!who && !isWeighed) return undefined
  for (const [unit, name] of Object.entries(bodily) as [keyof typeof bodily, string][]) {
    const [least, most] = unit === 'kg' ? [who && who.circle !== 'writer' ? 2 : 30, 200] : usual[name]!
    const amount = amounts[unit]
    if (amount && amount >= least && amount <= most) return { name, unit, amount, end: 0, reach: 0 }
  }
  return undefined
}
