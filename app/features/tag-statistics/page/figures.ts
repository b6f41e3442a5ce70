/*
 * Turns the totals of the store into what a statistics page can show: sums or averages for numbers
 * and times, frequencies for texts. `figuresOf` sorts the groups by date and gathers them by name;
 * the first group of a name is therefore its newest and decides its kind. `addUp` then handles
 * numbers and times, `distribute` the rest.
 */
import { toReal } from '#app/base/json.ts'
import { toTwoDecimals } from '#app/base/numbers.ts'
import type { WallTime } from '#app/base/time.ts'
import type { AmountKey } from '#app/data/menstruation/values/amounts.ts'
import { SharedValueType } from '#app/data/menstruation/values/shared-value-model.ts'
import { viewDisplayString } from '#app/data/menstruation/values/time-detail.ts'
import type { Amount } from '#app/store/query.ts'
import { levelUnits } from '#protocol/level-units.ts'

/** What the values of one name come to. */
export interface Figure {
  name: string
  count: number
  /** Numbers with their units. */
  parts: [value: string, unit: string][]
}

/** How often each text was said. */
export interface Distribution {
  name: string
  counts: ReadonlyMap<string, number>
}

/**
 * One total of the store. A name can have several, as type, unit and texts are part of the key.
 */
interface Group {
  name: string
  type: SharedValueType
  unit: string
  texts: string[]
  count: number
  sum: number
  latest: WallTime
}

type Amounts = readonly Amount<WallTime | undefined>[]

/** Names that were said last come first, and each counts as what it was then: a number, a time or a text. */
export function figuresOf(amounts: Amounts) {
  // A group without a date has the empty `latest`, which is less than any date, and goes to the
  // end.
  const groups = amounts.map(readGroup).sort((one, other) => (one.latest < other.latest ? 1 : -1))
  // `groupBy` keeps the order of first appearance, so the sorting above carries over to the names
  // and to the groups within each.
  const names = [...Map.groupBy(groups, ({ name }) => name).values()].filter(isTelling)
  const isText = ([newest]: Group[]) => newest!.type !== SharedValueType.num && newest!.type !== SharedValueType.qnDuration
  return {
    values: names.filter((groups) => !isText(groups)).flatMap(addUp),
    distributions: names.filter(isText).map(distribute),
  }
}

function readGroup({ key, latest = '', ...totals }: Amounts[number]): Group {
  const [name, type, unit, texts] = key as AmountKey
  return { name, type, unit, texts, latest, ...totals }
}

const countOf = (groups: Group[]) => groups.reduce((sum, { count }) => sum + count, 0)
const sumOf = (groups: Group[]) => groups.reduce((sum, group) => sum + group.sum, 0)

/** A single text or time is nothing to look at. */
const isTelling = (groups: Group[]) => groups[0]!.type === SharedValueType.num || countOf(groups) > 1

const isDuration = ({ type }: Group) => type === SharedValueType.qnDuration
/**
 * No texts pass as well, as with plain numbers. “61.5” counts as a number, “abc” doesn't.
 */
const isNumber = (group: Group) => !isDuration(group) && group.texts.every((text) => toReal(text) !== undefined)

/**
 * Adding up states makes no sense, so these are averaged: 60 kg and 61 kg give 60.50 kg, not 121.
 */
const isLevel = (name: string, unit: string) => name === '健康指数' || levelUnits.has(unit)

/** Kilometres and metres aren't added. */
function addUp(groups: Group[]): Figure[] {
  const { name } = groups[0]!
  if (isDuration(groups[0]!)) {
    // Only times enter the sum, while the count covers all values of the name. A sum without words
    // is shown as 0.
    const words = viewDisplayString(sumOf(groups.filter(isDuration)))
    return [{ name, count: countOf(groups), parts: words.length ? pairs(words) : [['0', '']] }]
  }
  return [...Map.groupBy(groups, ({ unit }) => unit)].flatMap(([unit, alike]) => {
    const numbers = alike.filter(isNumber)
    const value = isLevel(name, unit) ? sumOf(numbers) / countOf(alike) : sumOf(numbers)
    // A unit with no number at all gives no figure; `flatMap` drops the empty list.
    return numbers.length ? { name, count: countOf(alike), parts: [[toTwoDecimals(value), unit]] } : []
  })
}

/**
 * Values stand at even places, each followed by its unit: “3”, “小时” becomes one pair.
 */
const pairs = (words: string[]) =>
  words.flatMap((word, index): Figure['parts'] => (index % 2 ? [] : [[word, words[index + 1]!]]))

function distribute(groups: Group[]): Distribution {
  const counts = new Map<string, number>()
  // Each text of a list counts as often as its group occurred: one record with 苹果 and 梨 and one
  // with 梨 give 梨 2, 苹果 1.
  for (const { texts, count } of groups) for (const text of texts) counts.set(text, (counts.get(text) ?? 0) + count)
  return { name: groups[0]!.name, counts }
}
