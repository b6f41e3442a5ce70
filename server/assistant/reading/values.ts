/*
 * Finds the numbers in a text that have a known name and adds them up by that name. The text is
 * cut into clauses, each clause into measures, and each measure is named from the words around it,
 * with the clause before as a fallback. Results flow into one map, where a later level replaces an
 * earlier one and other units are summed. The word table is built once on loading.
 */
import { type Clause, linesOf } from './clauses.ts'
import { findMeasures, type Measure, type Unit } from './measures.ts'
import { levels, usual, valueWords } from './value-words.ts'

export interface Value {
  name: string
  unit: Unit
  amount: number
}

/** Weights, runs, glasses: what was measured or counted, and how long something took. */
export function findValues(text: string): Value[] {
  const values = new Map<string, Value>()
  const clauses = linesOf(text).flat()
  for (const value of clauses.flatMap((clause, index) => valuesIn(clause, clauses[index - 1]?.text))) {
    // Amounts of 2 and then 3 under one name become 5, but for a unit in levels the old amount
    // counts as 0 and 3 remains.
    const sum = levels.includes(value.unit) ? 0 : (values.get(value.name)?.amount ?? 0)
    // Rounding to hundredths after each addition keeps 0.1 + 0.2 at 0.3. A name keeps the place of
    // its first mention, as setting a key again does not move it.
    values.set(value.name, { ...value, amount: Math.round((value.amount + sum) * 100) / 100 })
  }
  return [...values.values()]
}

const bloodPressure = /血压\D{0,4}(\d{2,3})\s*[/／比-]\s*(\d{2,3})/
/** 从70公斤降到65公斤 */
const formerly = /从[\d.]+\s*[^\d\s]{0,2}(?=[降涨长升减]到)/
/** What may stand between a number and the clause that says what was done. */
const onlyDuration = /^(?:用时|耗时|用了|花了|一共|总共|共|大概|坚持了?|全程|持续|时长|距离|总计|里程|[\s:：])*$/

/**
 * An open clause gives no values itself, but its text still serves as lead for the clause behind
 * it.
 */
function valuesIn({ text, isOpen }: Clause, lead = ''): Value[] {
  if (isOpen) return []
  // 血压120/80 becomes 高压120 低压80, so that each number has its own name before it. All positions
  // below refer to this rewritten clause.
  const clause = text.replace(bloodPressure, '高压$1 低压$2').replace(formerly, '')
  let from = 0
  return findMeasures(clause).flatMap((measure) => {
    const own = clause.slice(from, measure.start)
    // Names farther back count only if nothing but filler stands since the last measure: 用时40分钟
    // after 跑步5公里 is looked up in 跑步5公里，用时. The previous clause is added only for the first
    // measure.
    const told = onlyDuration.test(own) || onlyFiller.test(own) ? `${from ? '' : `${lead}，`}${clause.slice(0, measure.start)}` : ''
    const next = clause.slice(measure.end)
    const found = nameBefore(measure, own) ?? nameAfter(measure, next) ?? nameBefore(measure, told)
    // A name found behind the number is used up here, so it cannot name the next number too.
    from = measure.end + (found?.length ?? 0)
    return found ? { name: found.name, unit: found.unit, amount: found.amount } : []
  })
}

interface Found extends Value {
  /** How far it reaches behind the number. */
  length: number
}

const words = Object.entries(valueWords).map(([unit, values]) => {
  const pairs = Object.entries(values).flatMap(([name, others]) => [name, ...others.split(' ')].map((word) => [word, name] as const))
  const known = new Map(pairs.filter(([word]) => word))
  // Longer words come first because a regex takes the first alternative that matches, and a short
  // word would otherwise hide a longer one that begins with it. Empty words were dropped above,
  // since they would match everywhere.
  const all = [...known.keys()].sort((one, other) => other.length - one.length).join('|')
  return { unit: unit as Unit, known, anywhere: new RegExp(all, 'g'), first: new RegExp(`^的?(${all})`) }
})

const filler =
  '大约|大概|差不多|已经|现在|今天|终于|都|才|只|又|快|有|到|了|是|为|约|测|量|长|降|涨|升|达|空腹|早上|晚上|早晨|目前|高|考|得|[\\s:：，]'
const onlyFiller = new RegExp(`^(?:${filler})*$`)
/** Whoever did something else in between spent the time on that. */
const interruption = /[后前完再没不和比店趟]|回来|然后|接着/

/** The nearest name that goes with the unit. */
function nameBefore(measure: Measure, told: string): Found | undefined {
  const found = words.flatMap(({ unit, known, anywhere }) => {
    const last = [...told.matchAll(anywhere)].at(-1)
    const name = last && known.get(last[0])!
    const amount = name && amountOf(name, unit, measure)
    if (!amount) return []
    const end = last.index + last[0].length
    const between = told.slice(end)
    const fits = levels.includes(unit) ? onlyFiller.test(between) : !interruption.test(between)
    return fits ? { name, unit, amount, length: 0, end } : []
  })
  // Each unit offers at most its last word; the one that ends closest to the number wins.
  return found.sort((one, other) => other.end - one.end)[0]
}

/**
 * Returns 0 for no match. An amount in this unit is taken, one in other units only is refused, and
 * a bare number must not exceed the usual most: with a range of 30 to 200, a bare 250 gives 0 and
 * a bare 62 gives 62. Names without a range accept no bare number above 0.
 */
function amountOf(name: string, unit: Unit, { amounts, number }: Measure) {
  const [least, most] = usual[name] ?? [0, 0]
  const amount = amounts[unit] ?? (Object.keys(amounts).length || number > most ? 0 : number)
  return amount >= least ? amount : 0
}

/** 8杯水, 40分钟跑步 */
function nameAfter({ amounts }: Measure, next: string): Found | undefined {
  for (const { unit, known, first } of words) {
    const [all, word] = (amounts[unit] && first.exec(next)) || []
    if (all && word) return { name: known.get(word)!, unit, amount: amounts[unit]!, length: all.length }
  }
  return undefined
}
