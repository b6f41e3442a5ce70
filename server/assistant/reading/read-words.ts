import type { Day, Findings } from './findings.ts'
import type { Family } from './values/people.ts'
import { findQuantities } from './values/shared-quantity.ts'
import { findSums } from './money/sums.ts'

/** What these words say in numbers; the day is the one on which they were written. */
export function readWords(written: string, day: Day, family: Family = { children: [] }): Findings {
  const text = toNarrowDigits(written)
  const sums = findSums(text, day)
  return { sums, ...findQuantities(text, sums, family) }
}

const toNarrowDigits = (text: string) =>
  text.replaceAll(/[０-９．]/g, (letter) => String.fromCharCode(letter.charCodeAt(0) - 0xfee0))
