/*
 * Brings values, money, words and cards into one result. Money sums become values like the rest,
 * and together with what is told in words they fill a map by name, while the cards go into a
 * second entry. Names also yield the keywords and doings.
 */
import type { Findings, SharedQuantity, Sum } from '../findings.ts'
import type { People } from '../people.ts'
import { findCards } from './cards.ts'
import type { Value } from './names.ts'
import { type Money, toSharedValue } from './shared-value.ts'
import { findTexts } from './texts.ts'

export interface Numbers {
  sums: Sum[]
  values: Value[]
}

/** Values and cards as the phones keep them, and the words that their records are found by. */
export function findQuantities(text: string, { sums, values }: Numbers, people: People): Omit<Findings, 'words' | 'isWhole' | 'sums' | 'told'> {
  const numbers = [...values, ...moneyIn(sums)]
  const shared = [...numbers.map(toSharedValue), ...findTexts(text)]
  const cards = findCards(text, values, people)
  // The map holds one value per name, so a later one of the same name would replace the former. An
  // entry with nothing to share is filtered out below, which can leave the cards at index 0.
  const quantities: SharedQuantity[] = [
    { text: '', card: null, shared_value_map: Object.fromEntries(shared.map((value) => [value.name, value])) },
    { text: '', card: { shared_value: cards }, shared_value_map: {} },
  ]
  // Taken from values alone, so 花费 and 收入 become keywords but no doings.
  const doings = values.map(({ name }) => name.replace(countedFor, ''))
  return {
    sharedQuantity: quantities.filter(({ card }) => (card ? cards : shared).length),
    keywords: [...new Set(numbers.flatMap(({ name }) => [name, name.replace(countedFor, '')]))],
    doings: [...new Set(doings)],
  }
}

/** 跑步距离 belongs to 跑步. */
const countedFor = /(?:距离|个数|页数)$/

function moneyIn(sums: Sum[]): Money[] {
  return Object.entries({ 花费: 'accounting_expense', 收入: 'accounting_income' }).flatMap(([name, form]) => {
    // Adds up the sums of one form only; a total of 0 leaves the name out altogether.
    const all = sums.reduce((all, { form: own, amount }) => (own === form ? all + amount : all), 0)
    return all ? { name, unit: '元', amount: Math.round(all * 100) / 100 } : []
  })
}
