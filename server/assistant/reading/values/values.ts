import { levelUnits } from '#protocol/level-units.ts'
import { type Clause, linesOf } from '../clauses.ts'
import { findMeasures, type Measure, type Unit } from '../measures.ts'
import { Vocabulary, wordsOf } from '../vocabulary.ts'
import { type Family, People } from './people.ts'
import { babys, isFiller, usual, valueWords } from './value-words.ts'

export interface Value {
  name: string
  unit: Unit
  amount: number
}

/** Weights, runs, glasses: what was measured or counted, and how long something took. */
export function findValues(text: string, family: Family): Value[] {
  const people = new People(family)
  const values = new Map<string, Value>()
  for (const value of text.split('。').flatMap((passage) => valuesOf(linesOf(passage).flat(), people))) {
    const known = levelUnits.has(value.unit) ? 0 : (values.get(value.name)?.amount ?? 0)
    values.set(value.name, { ...value, amount: Math.round((value.amount + known) * 100) / 100 })
  }
  return [...values.values()]
}

/** Until the full stop a weight is that of whoever was measured or examined last. */
function valuesOf(clauses: Clause[], people: People) {
  let patient = ''
  return clauses.flatMap((clause) => {
    patient = people.patientIn(clause.text) ?? patient
    return valuesIn(clause, people, patient)
  })
}

/** Not drunk. */
const spilled = /还?差|浇|洒|打翻|买.{0,4}瓶/
const bloodPressure = /血压\D{0,6}(\d{2,3})\s*[/／比-]\s*(\d{2,3})/
/** 从70公斤降到65公斤 */
const formerly = /从[\d.]+\s*[^\d\s]{0,2}(?=[降涨长升减]到)/

function valuesIn({ text, isOpen, lead }: Clause, people: People, patient: string): Value[] {
  if (isOpen || spilled.test(text)) return []
  const clause = text.replace(bloodPressure, '高压$1 低压$2').replace(formerly, '')
  /** Where the words of the value before end. */
  let from = 0
  let doer = ''
  return findMeasures(clause).flatMap((measure) => {
    const told = clause.slice(Math.max(0, measure.start - near), measure.start)
    const own = clause.slice(Math.max(from, measure.start - near), measure.start)
    const earlier = isFiller(own) ? `${from ? '' : lead}，${told}`.slice(-near) : ''
    const found =
      nameBefore(measure, own) ?? nameBehind(measure, own, clause.slice(measure.end)) ?? nameBefore(measure, earlier)
    if (!found) return []
    from = measure.end + found.reach
    const { name, unit, amount, before } = found
    doer = people.subjectOf(before) ?? doer
    const whose = levelUnits.has(unit) ? (people.lastIn(told) ?? patient) : doer
    return { name: babys.has(name) ? name : whose + name, unit, amount }
  })
}

/** How far before a number it is told what the number means. */
const near = 40

interface Found extends Value {
  /** What is said in front of it. */
  before: string
  /** Where its name ends: before the number, or how far behind it. */
  end: number
  reach: number
}

const vocabularies = Object.entries(valueWords).map(([unit, names]) => ({
  unit: unit as Unit,
  known: new Vocabulary(wordsOf(names)),
}))

/** Whoever did something else in between spent the time on that. */
const interruption = /[后前完再没不和比店趟]|回来|然后|接着/

/** 上周体重62公斤，今天61公斤 */
const valueSince = /^[\s:：是]*[\d.]+\s*[^\d\s，]{0,2}，(?:今天|现在|目前|终于)[\s:：是]*$/

/** The nearest name that goes with the unit. */
function nameBefore(measure: Measure, told: string): Found | undefined {
  const found = vocabularies.flatMap(({ unit, known }) => {
    const { meaning: name = '', start = 0, end = 0 } = known.findIn(told).at(-1) ?? {}
    const amount = name && amountOf(name, unit, measure)
    const between = told.slice(end)
    const isLevel = isFiller(between) || (measure.amounts[unit] !== undefined && valueSince.test(between))
    const fits = levelUnits.has(unit) ? isLevel : !interruption.test(between)
    return amount && fits ? { name, unit, amount, before: told.slice(0, start), end, reach: 0 } : []
  })
  return found.sort((one, other) => other.end - one.end)[0]
}

function amountOf(name: string, unit: Unit, { amounts, bare }: Measure) {
  const [least, most] = usual[name] ?? [0, 0]
  const amount = amounts[unit] ?? (bare && bare <= most ? bare : 0)
  return amount >= least ? amount : 0
}

/** 8杯水, 40分钟跑步, 开了3小时的会 */
function nameBehind({ amounts }: Measure, before: string, next: string): Found | undefined {
  for (const { unit, known } of vocabularies) {
    const amount = amounts[unit]
    const { meaning: name, start = 0, end = 0 } = (amount && known.findIn(next.slice(0, 8))[0]) || {}
    const isNext = start <= 2 && !/[后前就才再，]/.test(next.slice(0, start))
    if (amount && name && isNext) return { name, unit, amount, before, end: 0, reach: end }
  }
  return undefined
}
