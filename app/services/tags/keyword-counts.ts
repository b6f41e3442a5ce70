import { toInteger, type JsonMap } from '#app/base/json.ts'
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { registerType } from '#app/base/types.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { compute } from '#app/link/compute/compute.ts'
import { or } from '#app/store/condition.ts'

export interface KeywordCount {
  keyword: string
  count: number
}

/** Goes through all records of a calendar, so it does that in a thread of its own. */
class HighFrequencyWords extends BaseThreadStaticMethod {
  static override readonly typeName = 'HighFrequencyWords'
  override isInitDatabase = true
  calendarUuid = 0

  override toJson(): JsonMap {
    return { ...super.toJson(), calendarUuid: this.calendarUuid }
  }

  override read(json: JsonMap) {
    super.read(json)
    this.calendarUuid = toInteger(json.calendarUuid) ?? 0
  }

  override async run() {
    const { calendarUuid } = this
    const words = (await dbMenstruations.where({ calendarUuid, isDelete: false }).values('indexWords')).flat()
    return countMost(words.filter((word) => [...word].length > 1), 10)
  }
}
registerType(HighFrequencyWords)

export const getHighFrequencyWords = (calendarUuid: number) =>
  compute<KeywordCount[]>(Object.assign(new HighFrequencyWords(), { calendarUuid }))

/** The themes of the hundred records that were changed last. */
export async function getMostFrequentThemes(calendarUuid: number) {
  const newest = dbMenstruations.where({ calendarUuid, isDelete: false }).sort('-updatedAt').limit(100)
  return countMost((await newest.values('theme')).flat().filter(Boolean), 100)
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

function countMost(words: string[], limit: number): KeywordCount[] {
  const counts = [...Map.groupBy(words, (word) => word)].map(([keyword, { length }]) => ({ keyword, count: length }))
  return counts.toSorted((a, b) => b.count - a.count).slice(0, limit)
}
