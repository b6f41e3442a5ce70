import type { Impression } from './mind.ts'
import type { RecordText } from './record-text.ts'
import type { Wishes } from './wishes.ts'

/** The analysis as phones keep it with the record. */
export interface Analysis {
  Context: string
  MoodIndex: string | null
  Mood: string[]
  Keywords: string[]
  /** The themes under which the record is filed, or is to be filed by its phone. */
  Classification: string[]
  /** What was found in a record that isn't kept here; else it stands in the record itself. */
  DataRecord: unknown[]
  Error: string | null
  isProgress: boolean
}

export type Answer = Pick<Analysis, 'Context' | 'Error'>

export const impressionIn = ({ tags }: RecordText, { mood, index, keywords }: Impression, { sort }: Wishes) => ({
  MoodIndex: `${index}/10`,
  Mood: mood,
  Keywords: sort ? [...new Set([...tags, ...keywords])] : [],
})

export const analysisOf = (answer: Answer, impression: ReturnType<typeof impressionIn>): Analysis => ({
  ...impression,
  ...answer,
  Classification: [],
  DataRecord: [],
  isProgress: false,
})
