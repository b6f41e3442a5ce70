import { levelUnits } from '#protocol/level-units.ts'
import { isNurse } from '../actors.ts'
import { type Clause, clausesOf } from '../clauses.ts'
import { daysAgoIn } from '../days.ts'
import { findMeasures } from '../measures.ts'
import { headOf, type People, type Person } from '../people.ts'
import { namesValue, nameOf, type Value } from './names.ts'
import { plainly } from './plain-words.ts'
import { babys, leastOfAdults } from './value-words.ts'

/** Weights, runs, glasses: what was measured or counted, and how long something took. */
export const findValues = (text: string, people: People) =>
  addUp(clausesOf(plainly(text), people, namesValue).flatMap(followValues(people)))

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

/** There, but neither drunk nor run. */
const unused = /还差|少送|打翻|浇|洒|煮|买.{0,4}[瓶升桶]/

/** 上午3杯，下午4杯，一共7杯 */
interface Counted extends Value {
  isTotal?: boolean
}

function followValues(people: People) {
  /** What was last measured. */
  let topic: Value | undefined
  /** What was measured of somebody who is named: whoever is named next has his own. */
  const known = new Set<string>()
  return (clause: Clause): Counted[] => {
    const { text, isOpen, isLong, people: named, head, subject, lead } = clause
    if (!lead) topic = undefined
    // 老师身高一米八, but 护士测体温38度
    const isHelpers = head?.circle === 'helper' && namesValue(text.slice(head.end, head.end + 2))
    if (isOpen || isHelpers || unused.test(text) || (daysAgoIn(text) ?? 0) > 1) return []
    /** Where the words of the value before end. */
    let from = 0
    let doer = subject
    return findMeasures(text).flatMap((measure) => {
      const found = nameOf(measure, clause, from, topic)
      if (!found) return []
      const { name, unit, amount, reach = 0 } = found
      const since = named.filter(({ start, end }) => start >= from && end <= measure.start)
      if (from) doer = headOf(text, since, from) ?? doer
      from = measure.end + reach
      if (isLong && !levelUnits.has(unit)) return []
      const isBodys = levelUnits.has(unit) && unit !== '分'
      // 你量了体温38.1，妈妈量了体温36.5
      const isTheirs = (person: Person) => person.circle !== 'helper' && (known.has(name) || !isNurse(person, text, people))
      const patient = since.findLast(isTheirs)
      const whose = isBodys ? (patient ?? bodyOf(found, clause)) : doer
      topic = { name, unit, amount }
      if (patient) known.add(name)
      const called = whose === 'nobody' ? undefined : people.calledBy(whose, babys.has(name))
      return called === undefined ? [] : { name: called + name, unit, amount, isTotal: measure.kind === 'total' }
    })
  }
}

/** Who is so heavy, if nobody is named there: 宝宝睡了，体重61公斤 is the writer's, and a parcel's 3公斤 nobody's. */
function bodyOf({ name, amount }: Value, { patient, child }: Clause) {
  if (amount < (leastOfAdults[name] ?? 0)) return patient ?? child ?? 'nobody'
  return name === '体重' && amount > 45 && patient?.circle === 'child' ? undefined : patient
}
