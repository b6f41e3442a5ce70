/*
 * Runs queries against a real database in memory and checks which rows they find, in which order,
 * and what they add up to. Four diaries are saved once before the tests, which only read them, so
 * every expected value can be worked out from those rows.
 */
import { beforeAll, expect, test } from 'vitest'
import { and, not, or } from './condition.ts'
import { openLocalStore } from './local-store.ts'
import type { Query } from './query.ts'
import { diaries, Diary } from './testing/diary.ts'

/**
 * Titles are joined in the order the query gives them, so a wrong order fails as a wrong row does.
 */
const titles = async (query: Query<Diary, 'title'>) => (await query.values('title')).join(' ')

/**
 * Both rows that use this have 海边 as their place and "say" as a key, so a search of the whole JSON
 * text would find too much where `containsAt` must find one row.
 */
const said = (say: string) => JSON.stringify({ note: { say, place: '海边' } })

// Draft has neither date, weight nor tags, and sleep has no weight or tags: they stand for the
// missing values in the cases below.
beforeAll(async () => {
  const { store } = await openLocalStore()
  const rows = [
    Diary.of({ uuid: 1, title: 'walk', date: '2024-03-01 08:00:00.000000', weight: 3, tags: ['运动', 'is_top_index:true'], attribute: said('去"海边"') }),
    Diary.of({ uuid: 2, title: 'milk', date: '2024-03-01 09:30:00.000000', weight: 18, tags: ['运动会'], isDone: true, attribute: said('say') }),
    Diary.of({ uuid: 3, title: 'sleep', date: '2024-03-02 08:00:00.000000', calendar: 7 }),
    Diary.of({ uuid: 4, title: 'draft' }),
  ]
  await store.save(rows, {})
})

// The queries are built while the file loads, before `beforeAll` has opened the store; they reach
// the database only when `titles` asks for their values. For the page, titles sorted downwards are
// walk, sleep, milk, draft; skipping one and taking two leaves sleep and milk.
test.each([
  ['equal values', diaries.where({ calendar: 0, isDone: false }), 'walk draft'],
  ['an empty value', diaries.where({ date: undefined }), 'draft'],
  ['both bounds of a range', diaries.where(({ date }) => date.between('2024-03-01 08:00:00.000000', '2024-03-02 08:00:00.000000')), 'walk milk sleep'],
  ['a range with an open end', diaries.where(({ date }) => date.between('2024-03-01 09:00:00.000000', undefined)), 'milk sleep'],
  ['nothing is lower than everything', diaries.where(({ weight }) => weight.below(18)), 'walk sleep draft'],
  ['nothing is not a given value', diaries.where(({ weight }) => weight.isNot(3)), 'milk sleep draft'],
  ['not keeps rows without a value', diaries.where(({ weight }) => not(weight.above(5))), 'walk sleep draft'],
  ['one of several values', diaries.where(({ title }) => title.isIn(['milk', 'draft', '?'])), 'milk draft'],
  ['a text within a text', diaries.where(({ title }) => or(title.contains('il'), title.startsWith('dr'))), 'milk draft'],
  ['a text under its key in JSON', diaries.where(({ attribute }) => attribute.containsAt('say', '"海边')), 'walk'],
  ['no key of JSON', diaries.where(({ attribute }) => attribute.containsAt('say', 'say')), 'milk'],
  ['a whole element', diaries.where(({ tags }) => tags.has('运动')), 'walk'],
  ['the start of an element', diaries.where(({ tags }) => tags.hasStart('is_top_index')), 'walk'],
  ['a part of an element', diaries.where(({ tags }) => tags.hasPart('动')), 'walk milk'],
  ['no elements', diaries.where(({ tags }) => tags.isEmpty()), 'sleep draft'],
  ['a derived element', diaries.where(({ words }) => words.has('draft')), 'draft'],
  ['joined conditions', diaries.where(({ calendar, title }) => and(calendar.is(0), not(title.is('walk')))), 'milk draft'],
  ['nothing sorts first', diaries.where().sort('date'), 'draft walk milk sleep'],
  ['several sort keys', diaries.where().sort('-isDone', '-date'), 'milk sleep walk draft'],
  ['a page', diaries.where().sort('-title').offset(1).limit(2), 'sleep milk'],
  ['one row for each value', diaries.where().distinct('calendar'), 'walk sleep'],
])('finds by %s', async (_, query, expected) => {
  expect(await titles(query)).toBe(expected)
})

test('adds up and counts', async () => {
  const dated = diaries.where(({ date }) => date.isNot(undefined))
  expect(await dated.count()).toBe(3)
  // Walk has 3 and milk 18; sleep has no weight and adds nothing.
  expect(await dated.sum('weight')).toBe(21)
  expect(await diaries.where().max('weight')).toBe(18)
  expect(await diaries.where({ calendar: 99 }).min('date')).toBeUndefined()
  // The first 10 characters of a date are its day, so the two diaries of March 1 fall together.
  expect(await dated.countBy('date', 10)).toEqual(new Map([['2024-03-01', 2], ['2024-03-02', 1]]))
  expect(await diaries.where().sumBy('weight', 'calendar')).toEqual(new Map([[0, 21], [7, 0]]))
})

test('counts and adds up what lies in lists', async () => {
  const dated = diaries.where(({ date }) => date.isNot(undefined))
  expect(await dated.countBy('tags')).toEqual(new Map([['运动', 1], ['is_top_index:true', 1], ['运动会', 1]]))
  // The limit holds for the groups, not for the rows counted: calendar 0 still has all 3 of its
  // diaries.
  expect([...(await diaries.where().limit(1).countBy('calendar'))]).toEqual([[0, 3]])
  expect(await dated.countEach([{ calendar: 7 }, ({ tags }) => tags.hasStart('运动')])).toEqual([1, 2])
  // Walk and milk each carry their weight twice in `amounts`, which makes 4 entries and 2 × 3 + 2
  // × 18 = 42.
  expect(await dated.amountsIn('amounts', 'date')).toEqual([
    { key: ['weight'], count: 4, sum: 42, latest: '2024-03-01 09:30:00.000000' },
  ])
  expect(await dated.limit(1).pick('title', 'amounts')).toEqual([
    { title: 'walk', amounts: ['["weight",3]', '["weight",3]'] },
  ])
})

test('refuses a forgotten value', () => {
  const uuid = undefined as unknown as number
  // Other calls take undefined on purpose, as an empty value or an open end. Here it must throw
  // while the query is built, with the column's name in the message.
  expect(() => diaries.where(({ calendar }) => calendar.above(uuid))).toThrow('calendar')
  // 2 ** 53 is the first whole number past the range in which JavaScript tells neighbouring
  // integers apart.
  expect(() => diaries.where({ uuid: 2 ** 53 })).toThrow('uuid')
})
