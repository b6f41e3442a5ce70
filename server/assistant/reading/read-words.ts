/*
 * How words are read. A wrong entry is worse than a missing one: what can't be told is left alone.
 * 1. A text is taken apart into clauses before anybody reads a number (clauses.ts).
 * 2. Whoever stands at a clause's head acts, until somebody else does; nobody named is the writer (actors.ts, people.ts).
 * 3. A plan, wish, price or quote holds for its clause and a bare number behind it; a refusal takes back the number
 *    before it, a purchase confirms it (happened.ts).
 * 4. What stands beside a number tells whether it is a price, a change, a total or a rest (figures.ts). Without a unit it is
 *    money only right behind what is bought, paid or earned, whatever else could be numbered (money/bare.ts).
 * 5. Money counts where it reaches or leaves the household (money/ours.ts, money/direction.ts). The price of
 *    one counts as often as it was bought (money/prices.ts), and parts and their total once (money/totals.ts).
 * 6. A number measures what the nearest name that fits its unit says (values/names.ts), of whoever has it or is treated.
 * 7. Lists of words, with blanks between them, hold what things are called; a new sentence needs a rule or such a name,
 *    never its own words.
 */

import { readablePart, withoutAddresses } from '../record-text.ts'
import type { Day, Findings, Sum } from './findings.ts'
import { findSums } from './money/sums.ts'
import { otherNames } from './other-names.ts'
import { type Family, People } from './people.ts'
import { believe, type Told } from './told.ts'
import { toPlainNumbers } from './typed-numbers.ts'
import { findQuantities } from './values/shared-quantity.ts'
import { addUp, findValues } from './values/values.ts'

/** What these words say in numbers; the day is the one on which they were written. What was told of them takes the rules' place. */
export function readWords(written: string, day: Day, family: Family = { children: [] }, told?: Told): Findings {
  const { hide, show } = otherNames(family)
  return show(read(hide(written), day, hide(family), hide(told)))
}

function read(written: string, day: Day, family: Family, told?: Told): Findings {
  const whole = withoutAddresses(toPlainNumbers(written))
  const text = readablePart(whole)
  const words = withoutHashes(text)
  const people = new People(family)
  const known = told && believe(told, { words, day, people })
  const rulesToo = <T>(list: T[] | undefined, find: () => T[], isSame: (one: T, other: T) => boolean) => {
    if (list && !told?.isOfOthers) return list
    const found = find()
    return [...found, ...(list ?? []).filter((it) => !found.some((other) => isSame(it, other)))]
  }
  const [sums, values] = [known?.sums?.map(({ found }) => found), known?.values?.map(({ found }) => found)]
  const numbers = {
    sums: rulesToo(sums, () => findSums(words, day, people), overlap),
    values: rulesToo(values && addUp(values), () => findValues(text, people), (one, other) => one.name === other.name),
  }
  const borneOut = known && { of: told.of, sums: known.sums?.map(({ told }) => told), values: known.values?.map(({ told }) => told) }
  return {
    ...{ words: withoutHashes(whole), isWhole: text === whole, sums: numbers.sums, told: borneOut },
    ...findQuantities(text, numbers, people),
  }
}

const overlap = ({ clause: one }: Sum, { clause: other }: Sum) => one.includes(other) || other.includes(one)

/** As they are quoted by whoever tells of them. */
export const wordsToQuote = (written: string) => withoutHashes(readablePart(toPlainNumbers(written)))

const withoutHashes = (text: string) => text.replaceAll(/[＃#]/g, '')
