import { nameWords, readingOf } from '#app/data/words/name-words.ts'
import { putChanged } from '#app/data/record/put-changed.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { dbTags, DbTags, tags } from './db-tags.ts'
import { DbTagType } from './tag-keys.ts'

interface Vocabulary {
  calendarUuid: number
  calendarId: number
  userId: number
  /** The most usual ones first. */
  names: string[]
}

const types = [DbTagType.childrenFood, DbTagType.defaultData]

/** Keeps the foods that the server knows. Nobody wrote them, so they stay on this phone. */
export const putFoodTags = defineProcedure('putFoodTags', (tx, { names, ...place }: Vocabulary) => {
  for (const [index, name] of names.entries()) {
    const own = tx.first(dbTags.where({ calendarUuid: place.calendarUuid, name, isDelete: false }))
    const tag = own ?? DbTags.of({ ...place, name, tagType: types, sort: names.length - index, isSync: true })
    tag.setUuid()
    if (!own) tx.put(tag)
    else if (!own.hasType(DbTagType.childrenFood)) {
      own.addTagType(DbTagType.childrenFood)
      putChanged(tx, own)
    }
  }
})

/** Two calendars may know the same food. */
export function topFoods(): string[] {
  const foods = tags.all.filter((tag) => tag.hasType(DbTagType.childrenFood) && !tag.isDelete)
  const sorted = foods.toSorted((one, other) => (other.sort ?? 0) - (one.sort ?? 0))
  return [...new Set(sorted.map(({ name }) => name))].slice(0, 10)
}

interface Food {
  name: string
  words: string[]
}

/** Phones begin what is typed with a capital letter. */
export function findFoods(foods: readonly Food[], text: string) {
  const wanted = text.trim().toLowerCase()
  return foods.filter(({ words }) => words.some((word) => word.toLowerCase().includes(wanted))).map(({ name }) => name)
}

/** All foods, each with what finds it: its characters, its pinyin and its initials. */
export const readFoodWords = defineProcedure('readFoodWords', (tx, _: void): Food[] => {
  const foods = dbTags.where({ isDelete: false }, ({ tagType }) => tagType.has(DbTagType.childrenFood))
  const names = tx.find(foods.sort('-sort')).map(({ name }) => name)
  return [...new Set(names)].map((name) => ({ name, words: [...nameWords(name), readingOf(name)] }))
})
