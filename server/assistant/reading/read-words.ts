import type { Day, Findings } from './findings.ts'
import { findSums } from './sums.ts'

/** What these words say in numbers; the day is the one on which they were written. */
export const readWords = (text: string, day: Day): Findings => ({
  sums: findSums(toNarrowDigits(text), day),
  sharedQuantity: [],
  keywords: [],
})

const toNarrowDigits = (text: string) =>
  text.replaceAll(/[０-９．]/g, (letter) => String.fromCharCode(letter.charCodeAt(0) - 0xfee0))
