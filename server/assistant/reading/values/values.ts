import { type Clause, linesOf } from '../clauses.ts'
import { findMeasures, type Measure, type Unit } from '../measures.ts'
import { Vocabulary, wordsFor } from '../vocabulary.ts'
import { levels, usual, valueWords } from './value-words.ts'

export interface Value {
  name: string
  unit: Unit
  amount: number
}

/** Weights, runs, glasses: what was measured or counted, and how long something took. */
export function findValues(text: string): Value[] {
  const values = new Map<string, Value>()
  for (const value of linesOf(text).flat().flatMap(valuesIn)) {
    const known = levels.includes(value.unit) ? 0 : (values.get(value.name)?.amount ?? 0)
    values.set(value.name, { ...value, amount: Math.round((value.amount + known) * 100) / 100 })
  }
  return [...values.values()]
}

/** Not drunk. */
const spilled = /还?差|浇|洒|打翻|买.{0,4}瓶/
const bloodPressure = /血压\D{0,6}(\d{2,3})\s*[/／比-]\s*(\d{2,3})/
/** 从70公斤降到65公斤 */
const formerly = /从[\d.]+\s*[^\d\s]{0,2}(?=[降涨长升减]到)/

function valuesIn({ text, isOpen, lead }: Clause): Value[] {
  if (isOpen || spilled.test(text)) return []
  const clause = text.replace(bloodPressure, '高压$1 低压$2').replace(formerly, '')
  /** Where the words of the value before end. */
  let from = 0
  return findMeasures(clause).flatMap((measure) => {
    const own = clause.slice(Math.max(from, measure.start - near), measure.start)
    const earlier = isFiller.test(own) ? `${from ? '' : lead}，${clause.slice(0, measure.start)}`.slice(-near) : ''
    const found =
      nameBefore(measure, own) ?? nameBehind(measure, clause.slice(measure.end)) ?? nameBefore(measure, earlier)
    if (!found) return []
    from = measure.end + found.reach
    return { name: found.name, unit: found.unit, amount: found.amount }
  })
}

/** How far before a number it is told what the number means. */
const near = 40

interface Found extends Value {
  /** Where its name ends: before the number, or how far behind it. */
  end: number
  reach: number
}

const vocabularies = Object.entries(valueWords).map(([unit, names]) => ({
  unit: unit as Unit,
  known: new Vocabulary(
    Object.entries(names).flatMap(([name, others]) => wordsFor(name, others).map((word) => [word, name] as const)),
  ),
}))

/** What may stand between a name and its number. */
const filler =
  '大约|大概|差不多|已经|现在|今天|终于|早上|早晨|晚上|空腹|目前|平均|一共|总共|用时|耗时|用了|花了|坚持|全程|持续|时长|距离|总计|里程|' +
  '[都才只又快有到了是为约共测量长高降涨升退达考得喝]|[\\s:：，]'
const isFiller = new RegExp(`^(?:${filler})*$`)
/** Whoever did something else in between spent the time on that. */
const interruption = /[后前完再没不和比店趟]|回来|然后|接着/

/** 上周体重62公斤，今天61公斤 */
const valueSince = /^[\s:：是]*[\d.]+\s*[^\d\s，]{0,2}，(?:今天|现在|目前|终于)[\s:：是]*$/

/** The nearest name that goes with the unit. */
function nameBefore(measure: Measure, told: string): Found | undefined {
  const found = vocabularies.flatMap(({ unit, known }) => {
    const { meaning: name = '', end = 0 } = known.findIn(told).at(-1) ?? {}
    const amount = name && amountOf(name, unit, measure)
    const between = told.slice(end)
    const isLevel = isFiller.test(between) || (measure.amounts[unit] !== undefined && valueSince.test(between))
    const fits = levels.includes(unit) ? isLevel : !interruption.test(between)
    return amount && fits ? { name, unit, amount, end, reach: 0 } : []
  })
  return found.sort((one, other) => other.end - one.end)[0]
}

function amountOf(name: string, unit: Unit, { amounts, bare }: Measure) {
  const [least, most] = usual[name] ?? [0, 0]
  const amount = amounts[unit] ?? (bare && bare <= most ? bare : 0)
  return amount >= least ? amount : 0
}

/** 8杯水, 40分钟跑步, 开了3小时的会 */
function nameBehind({ amounts }: Measure, next: string): Found | undefined {
  for (const { unit, known } of vocabularies) {
    const amount = amounts[unit]
    const { meaning: name, start = 0, end = 0 } = (amount && known.findIn(next.slice(0, 8))[0]) || {}
    const isNext = start <= 2 && !/[后前就才再，]/.test(next.slice(0, start))
    if (amount && name && isNext) return { name, unit, amount, end: 0, reach: end }
  }
  return undefined
}
