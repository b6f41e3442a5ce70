import { levelUnits } from '#protocol/level-units.ts'
import { type Clause, linesOf } from '../clauses.ts'
import { findMeasures } from '../measures.ts'
import { headOf, type People, type Person } from '../people.ts'
import { names, namesValue, nameOf, type Value } from './names.ts'
import { babys } from './value-words.ts'

/** Weights, runs, glasses: what was measured or counted, and how long something took. */
export function findValues(text: string, people: People): Value[] {
  const values = new Map<string, Value>()
  for (const { unit, ...value } of plain(text).split('。').flatMap((passage) => valuesOf(passage, people))) {
    const known = levelUnits.has(unit) ? 0 : (values.get(value.name)?.amount ?? 0)
    values.set(value.name, { ...value, unit, amount: Math.round((value.amount + known) * 100) / 100 })
  }
  return [...values.values()]
}

const bloodPressure = /血压\D{0,6}(\d{2,3})\s*[/／比-]\s*(\d{2,3})/g
/** 从70公斤降到65公斤 */
const formerly = /从[\d.]{1,9}\s*[^\d\s]{0,2}(?=[降涨长升减]到)/g
/** 跑步 #健身 40分钟 */
const tagBetween = /([^，。\n＃#]{1,40})[＃#][^\s＃#\d]+(?=\s*\d)/g

const plain = (text: string) =>
  text
    .replaceAll(bloodPressure, '高压$1 低压$2')
    .replaceAll(formerly, '')
    .replaceAll(/[上下]午(?=睡)/g, '')
    .replaceAll(tagBetween, (all, before: string) => (namesValue(before) ? before : all))
    .replaceAll(/[＃#]/g, '')

/** Until the full stop a weight is that of whoever was measured last. */
function valuesOf(passage: string, people: People): Value[] {
  let topic: Person | undefined
  let patient: Person | undefined
  let child: Person | undefined
  const clauses = linesOf(passage, people, namesValue).flat()
  return clauses.flatMap((clause, index) => {
    topic = clause.head ?? topic
    if (measuring.test(clause.text))
      patient = clause.people.findLast(isMeasured) ?? (tellsOfTopic.test(clause.text) ? topic : patient)
    child = clause.people.findLast(({ circle }) => circle === 'child') ?? child
    const earlier = clauses.slice(Math.max(0, index - 3), index).filter(({ sentence }) => sentence === clause.sentence)
    return valuesIn(clause, earlier, patient).flatMap(({ whose, ...value }) => {
      const isSmall = !whose && !people.isChilds && value.amount < (leastOfAdults[value.name] ?? 0)
      const called = isSmall && !child ? undefined : people.calledBy(isSmall ? child : whose, babys.has(value.name))
      return called === undefined ? [] : { ...value, name: called + value.name }
    })
  })
}

/** Less is a child's, or a parcel's. */
const leastOfAdults: Record<string, number> = { 体重: 25, 身高: 100 }

/** Who is measured, ill or expecting is spoken of for a while. */
const measuring =
  /检|疫苗|医院|出生|怀孕|满月|个月|[岁称量病药]|减肥|戒烟|住院|不舒服|长[高大]|烧|心[率脏]|感冒|咳嗽|体重|身高|体温|血[压糖]|考/
/** 孙子来了，长高了不少 */
const tellsOfTopic = /长[高大]|烧/

const isMeasured = ({ circle }: Person) => circle !== 'helper'

const olderThanYesterday = /前[天几两]/
/** Not drunk. */
const spilled = /还?差|浇|洒|打翻|放了|煮|烧了|买.{0,4}[瓶升桶]/

function valuesIn(clause: Clause, earlier: Clause[], patient?: Person): (Value & { whose?: Person })[] {
  const { text, isOpen, isLong, people, head } = clause
  if (isOpen || spilled.test(text) || olderThanYesterday.test(text)) return []
  /** Where the words of the value before end. */
  let from = 0
  let doer: Person | undefined
  let count = 0
  return findMeasures(text).flatMap((measure) => {
    while (people[count] && people[count]!.end <= measure.start) count++
    const named = people.slice(Math.max(0, count - 3), count)
    const found = nameOf(measure, clause, from, named, patient)
    if (!found) return []
    doer = headOf(text, named.filter(({ start }) => start >= from), from) ?? doer
    from = measure.end + found.reach
    const { name, unit, amount } = found
    if (levelUnits.has(unit)) return { name, unit, amount, whose: named.findLast(isMeasured) ?? head ?? patient }
    const last = earlier.findLast(({ text, people }) => people.length || names(text, name, unit))
    const isHis = last && names(last.text, name, unit) && !last.people.some(({ circle }) => circle === 'writer')
    const whose = doer ?? (isHis ? last.head : undefined)
    return isLong ? [] : { name, unit, amount, whose }
  })
}
