/*
 * Stores records with shared values, has the store total them and compares what `figuresOf` makes
 * of that. `figures` writes each result as a short text: “count: value and unit” for sums, “text
 * count” for distributions. Records get one day each, so the last value in a list is the newest
 * and decides how its name is read.
 */
import { beforeEach, expect, test } from 'vitest'
import { add } from '#app/base/time.ts'
import { DbMenstruation, dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { saveAll } from '#app/store/row.ts'
import { figuresOf } from './figures.ts'

beforeEach(() => openLocalStore())

type Value = [val: unknown, type?: string, unit?: string]

/** One record a day, the newest last. */
function record([val, val_type = 'num', unit = '']: Value, name: string, days: number) {
  const record = DbMenstruation.of({ date: add('2024-01-01 08:00:00.000000', { days }) })
  record.setAttr('sharedQuantity', [{ shared_value_map: { [name]: { name, unit, val_type, val } } }])
  return record
}

async function figures(name: string, values: Value[]) {
  await saveAll(values.map((value, day) => record(value, name, day)))
  const { values: sums, distributions } = figuresOf(await dbMenstruations.where().amountsIn('amounts', 'date'))
  // Sorted, because the order of the texts is not part of what is tested.
  const texts = distributions.map(({ counts }) => [...counts].map(([text, count]) => `${text} ${count}`).toSorted().join(', '))
  return [...sums.map(({ count, parts }) => `${count}: ${parts.flat().join('')}`), ...texts]
}

const [number, text, time, words]: Value[] = [[30], ['30'], ['0y0m0d1h30min0s', 'qn_duration'], ['很多', 'text']]
/**
 * The first three are each worth 30, though one is a text; then an hour and a half, and a word.
 */
const mixed = [number!, [30.0], text!, time!, words!] satisfies Value[]

// Six mixed values give 4 × 30 = 120 when a number is last, and 2 × 1.5 hours = 3 hours when a
// time is. The count remains 6 in both.
test.each<[string, Value[], string[]]>([
  ['of any kind, a number last', [...mixed, number!], ['6: 120']],
  ['of any kind, a time last', [...mixed, time!], ['6: 3小时']],
  ['of any kind, a text last', [...mixed, words!], ['30 1, 很多 2']],
  ['of which one is no number', [[60], ['61.5'], ['abc']], ['3: 121.50']],
  ['in two units', [[5, 'num', 'km'], [800, 'num', 'm'], [1, 'num', 'km']], ['2: 6km', '1: 800m']],
  ['that add up to a whole number', [[4.35], [0.1], [0.55]], ['3: 5']],
  ['that say how things are', [[60, 'num', 'kg'], [61, 'num', 'kg']], ['2: 60.50kg']],
  ['in lists', [[['苹果', '梨'], 'array'], [['梨'], 'array']], ['梨 2, 苹果 1']],
  ['of which there is only one, a text', [words!], []],
])('values %s', async (_, values, expected) => {
  expect(await figures('量', values)).toEqual(expected)
})

test('what says how things are is an average, and a whole year counts', async () => {
  expect(await figures('健康指数', [[80], [90]])).toEqual(['2: 85'])
  const runs = Array.from({ length: 365 }, (): Value => ['0y0m0d0h40min0s', 'qn_duration'])
  // 365 × 40 minutes are 14600 minutes, or 10 days, 3 hours and 20 minutes. The averages from
  // before are still stored, but older, so they come second.
  expect(await figures('跑步', runs)).toEqual(['365: 10日3小时20分钟', '2: 85'])
})
