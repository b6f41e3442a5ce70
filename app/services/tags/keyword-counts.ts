import { timerMark } from '#app/data/menstruation/attributes.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { or } from '#app/store/condition.ts'

export interface KeywordCount {
  keyword: string
  count: number
}

/** What records carry beside words. */
const marks = [timerMark, '<hidden>']

/** What the calendar's records are about. */
export async function getHighFrequencyWords(calendarUuid: number) {
  const counts = await dbMenstruations.where({ calendarUuid, isDelete: false }).countBy('indexWords')
  return mostOf([...counts].filter(([word]) => [...word].length > 1 && !marks.includes(word)), 10)
}

/** For each of the hundred records that were changed last, the page ids of its themes; an old one may have names alone. */
export async function getLatestThemes(calendarUuid: number) {
  const newest = dbMenstruations.where({ calendarUuid, isDelete: false }).sort('-updatedAt').limit(100)
  return (await newest.pick('theme', 'themeUuids')).map(({ theme, themeUuids }) => (themeUuids.length ? themeUuids : theme))
}

/** Categories and themes of the records that a topic of this name may mean; the most frequent first. */
export async function getRelatedWords(calendarUuid: number, name: string) {
  const records = dbMenstruations.where({ calendarUuid, isDelete: false })
  const named = records.where(({ keywords, indexWords }) => or(keywords.hasPart(name), indexWords.has(name)))
  const filed = records.where(({ theme, classOf, indexWords }) =>
    or(theme.hasPart(name), classOf.hasPart(name), indexWords.has(name)),
  )
  const lists = [await named.distinct('classOf').values('classOf'), await filed.distinct('classOf').values('theme')]
  return countMost(lists.flat(2).filter(Boolean), 20).map(({ keyword }) => keyword)
}

export const countMost = (words: string[], limit: number) =>
  mostOf([...Map.groupBy(words, (word) => word)].map(([word, { length }]) => [word, length]), limit)

const mostOf = (counts: [word: string, count: number][], limit: number): KeywordCount[] =>
  counts
    .sort(([, one], [, other]) => other - one)
    .slice(0, limit)
    .map(([keyword, count]) => ({ keyword, count }))
