import type { Day, Findings } from './findings.ts'
import { findSums } from './money/sums.ts'
import { type Family, People } from './people.ts'
import { findQuantities } from './values/shared-quantity.ts'

/** What these words say in numbers; the day is the one on which they were written. */
export function readWords(written: string, day: Day, family: Family = { children: [] }): Findings {
  const text = toNarrowDigits(written)
  const people = new People(family)
  const words = text.replaceAll(/[＃#]/g, '')
  const sums = findSums(words, day, people)
  return { words, sums, ...findQuantities(text, sums, people) }
}

const toNarrowDigits = (text: string) =>
  text.replaceAll(/[０-９．]/g, (letter) => String.fromCharCode(letter.charCodeAt(0) - 0xfee0))
