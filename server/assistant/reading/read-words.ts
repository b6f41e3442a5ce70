import type { Day, Findings } from './findings.ts'
import { findSums } from './sums.ts'

/** What these words say in numbers; the day is the one on which they were written. */
export const readWords = (text: string, day: Day): Findings => ({ sums: findSums(text, day), sharedQuantity: [] })
