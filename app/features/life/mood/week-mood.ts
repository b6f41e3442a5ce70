import { toMap } from '#app/base/json.ts'
import { clamp } from '#app/base/numbers.ts'
import { add, dayOf, type Day, type WallTime } from '#app/base/time.ts'
import { GptAnalyzeResults } from '#app/data/menstruation/gpt-analyze-results.ts'
import { countMost } from '#app/services/tags/keyword-counts.ts'

interface AnalysedRecord {
  date?: WallTime
  moodIndex?: number
  attribute: string
}

/** A single day is no trend. */
const fewestDays = 2

const mean = (moods: readonly number[]) => moods.reduce((sum, mood) => sum + mood, 0) / moods.length

/** How the records of a week felt: in all, day by day, and in words. */
export function moodOfWeek(records: readonly AnalysedRecord[], monday: Day) {
  const felt = records.flatMap(({ date, moodIndex }) =>
    moodIndex === undefined ? [] : { day: dayOf(date!), mood: clamp(moodIndex, 1, 10) },
  )
  const averageMood = felt.length ? Math.trunc(mean(felt.map(({ mood }) => mood))) : 5
  const days = Map.groupBy(felt, ({ day }) => day)
  if (days.size < fewestDays) return { averageMood, days: [], moodKeywords: [] }
  const moodOfDay = (day: Day) => days.has(day) ? mean(days.get(day)!.map(({ mood }) => mood)) : undefined
  return {
    averageMood,
    /** From Monday to Sunday; nothing for a day that tells no mood. */
    days: Array.from({ length: 7 }, (_, index) => moodOfDay(add(monday, { days: index }))),
    moodKeywords: countMost(records.flatMap(({ attribute }) => moodWordsIn(attribute)), 8),
  }
}

function moodWordsIn(attribute: string) {
  const results = toMap(toMap(attribute)?.[GptAnalyzeResults.typeName])
  return results ? GptAnalyzeResults.fromJson(results).mood.filter(Boolean) : []
}
