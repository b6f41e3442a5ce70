import { levelUnits } from '#protocol/level-units.ts'
import { type Clause, linesOf } from '../clauses.ts'
import { findMeasures } from '../measures.ts'
import { headOf, isQuote, type People, type Person } from '../people.ts'
import { namesValue, nameOf, type Value } from './names.ts'
import { babys } from './value-words.ts'

/** Weights, runs, glasses: what was measured or counted, and how long something took. */
export const findValues = (text: string, people: People) => addUp(plain(text).split('。').flatMap(followPatients(people)))

/** One value of each name. */
export function addUp(found: Counted[]): Value[] {
  const values = new Map<string, Value>()
  for (const { isTotal, ...value } of found) {
    const last = values.get(value.name)?.amount ?? 0
    const known = levelUnits.has(value.unit) || (isTotal && value.amount >= last) ? 0 : last
    values.set(value.name, { ...value, amount: Math.round((value.amount + known) * 100) / 100 })
  }
  return [...values.values()]
}

/** 150/95 can't be a date. */
const bloodPressure = /(?<![\d/.])(\d{2,3})\s*[/／比-]\s*(\d{2,3})(?![\d/.])/g
/** 从70公斤降到65公斤 */
const formerly = /从[\d.]{1,9}\s*[^\d\s]{0,2}(?=[降涨长升减]到)/g
/** 跑步 #健身 40分钟 */
const tagBetween = /([^，。\n＃#]{1,40})[＃#][^\s＃#\d]+(?=\s*\d)/g

const plain = (text: string) =>
  text
    .replaceAll(bloodPressure, (all, high: string, low: string) =>
      text.includes('血压') && Number(high) >= 80 && Number(low) >= 40 ? `高压${high} 低压${low}` : all,
    )
    .replaceAll(formerly, '')
    .replaceAll(/(?<=[车路铁]去?)上班/g, '')
    .replaceAll(/俩(?=小时|钟头)/g, '两个')
    .replaceAll(/[上下]午(?=睡)/g, '')
    .replaceAll(/(?<=[跑走骑游睡喝看读])[完过]/g, '了')
    .replaceAll(tagBetween, (all, before: string) => (namesValue(before) ? before : all))
    .replaceAll(/[＃#]/g, '')

/** Until the full stop a weight is that of whoever was measured or spoken of last, and behind it a nurse's patient's. */
function followPatients(people: People) {
  let treated: Person | undefined
  return (passage: string): Counted[] => {
    let patient: Person | undefined
    let isIll = false
    let child: Person | undefined
    return linesOf(passage, people, namesValue)
      .flat()
      .flatMap((clause) => {
        const { text, people: named, head, subject } = clause
        const measured = measuring.test(text) ? named.findLast(isMeasured) : undefined
        const isUs = head?.circle === 'writer'
        // Nobody takes a stranger to the doctor.
        const isOver = isUs ? !isIll : patient?.circle === 'stranger' && named.some(({ circle }) => circle === 'helper')
        const isTreated = head?.circle === 'helper' || (named[0]?.circle === 'helper' && isQuote(text, named))
        if (!patient && isTreated) patient = treated
        patient = measured ?? (head === subject ? head : undefined) ?? (isOver ? undefined : patient)
        if (measured) treated = inCare.test(text) ? measured : undefined
        isIll = !!measured || (isIll && (!head || isUs))
        child = named.findLast(({ circle }) => circle === 'child') ?? child
        return valuesIn(clause, patient).flatMap(({ whose, ...value }) => {
          const isSmall = !whose && !people.isChilds && value.amount < (leastOfAdults[value.name] ?? 0)
          const called = isSmall && !child ? undefined : people.calledBy(isSmall ? child : whose, babys.has(value.name))
          return called === undefined ? [] : { ...value, name: called + value.name }
        })
      })
  }
}

const mostOfChildren = 45
/** Less is a child's, or a parcel's. */
const leastOfAdults: Record<string, number> = { 体重: 25, 身高: 100 }

/** Whoever is measured, ill or expecting is meant, even if it is we who act: 带猫去打疫苗，体重5公斤 */
const measuring =
  /检|疫苗|医院|出生|怀孕|满月|个月|[岁称量测病药]|减肥|戒烟|住院|不舒服|长[高大]|烧|心[率脏]|感冒|咳嗽|体重|身高|体温|血[压糖]|考/
const inCare = /住院|手术|病|烧|摔/
const isMeasured = ({ circle }: Person) => circle !== 'helper'

const olderThanYesterday = /前[天几两]/
/** Missing, or not drunk. */
const spilled = /还差|(?<!出)差(?=[\d一二两三四五六七八九十半])|浇|洒|打翻|放了|煮|烧了|买.{0,4}[瓶升桶]/

/** 上午3杯，下午4杯，一共7杯 */
interface Counted extends Value {
  isTotal?: boolean
}

function valuesIn(clause: Clause, patient?: Person): (Counted & { whose?: Person })[] {
  const { text, isOpen, isLong, people, head, subject } = clause
  // 老师身高一米八, but 护士测体温38度
  const isHelpers = head?.circle === 'helper' && namesValue(text.slice(head.end, head.end + 2))
  if (isOpen || isHelpers || spilled.test(text) || olderThanYesterday.test(text)) return []
  /** Where the words of the value before end. */
  let from = 0
  let count = 0
  let whose = subject
  return findMeasures(text).flatMap((measure) => {
    while (people[count] && people[count]!.end <= measure.start) count++
    const named = people.slice(Math.max(0, count - 3), count)
    const found = nameOf(measure, clause, from, named, patient)
    if (!found) return []
    const since = named.filter(({ start }) => start >= from)
    whose = since.find(({ circle }) => circle === 'writer') ?? headOf(text, since, from) ?? whose
    from = measure.end + found.reach
    const { name, unit, amount } = found
    // 宝宝睡了，体重61公斤
    const isAdults = patient?.circle === 'child' && unit === 'kg' && amount > mostOfChildren
    if (levelUnits.has(unit))
      return { name, unit, amount, whose: named.findLast(isMeasured) ?? (isAdults ? undefined : patient) }
    return isLong ? [] : { name, unit, amount, whose, isTotal: /[一总]共/.test(text.slice(0, measure.start)) }
  })
}
