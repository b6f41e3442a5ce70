/*
 * Runs the food procedures against a real local store, with pinyin loaded for the search. Tags go
 * in through putFoodTags and are read back from the mirror by topFoods or from the store by
 * readFoodWords.
 */
import { beforeEach, expect, test } from 'vitest'
import { openLocalStore } from '#app/store/local-store.ts'
import '#app/data/words/pinyin.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { dbTags, DbTags } from './db-tags.ts'
import { findFoods, putFoodTags, readFoodWords, topFoods } from './food-tags.ts'
import { DbTagType } from './tag-keys.ts'

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
})

test('known foods stay on the phone; one that is a tag of the calendar already is no second one', async () => {
  await DbTags.of({ name: '苹果', calendarUuid: 7, tagType: [DbTagType.userTags] }).save()
  await putFoodTags({ calendarUuid: 7, calendarId: 70, userId: 2, names: ['鸡蛋', '苹果', '小米'] })
  // Three names give 鸡蛋 sort 3 and 小米 sort 1; 苹果 existed before, has no sort, counts as 0 and
  // comes last.
  expect(topFoods()).toEqual(['鸡蛋', '小米', '苹果'])
  expect(await dbTags.where({ isSync: false }).pick('name', 'tagType')).toEqual([
    { name: '苹果', tagType: [DbTagType.userTags, DbTagType.childrenFood] },
  ])
})

test('a food is found by its pinyin, typed in one go', async () => {
  await putFoodTags({ calendarUuid: 7, calendarId: 70, userId: 2, names: ['鸡蛋', '南瓜泥'] })
  expect(findFoods(await readFoodWords(), 'Nangua')).toEqual(['南瓜泥'])
})
