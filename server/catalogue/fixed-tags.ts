import type { Call } from '../server.ts'
import { expenseCategories, incomeCategories } from './money-categories.ts'

/** Raise it when the list changes. */
const tagsVersion = 2

/** The same tag has the same uuid in every calendar. */
const firstUuid = 2222222301

const themes = [
  ['生活', '🌿', '#FF66BB6A'],
  ['家人', '👨‍👩‍👧', '#FFFFA726'],
  ['宝宝', '🍼', '#FFF06292'],
  ['美食', '🍜', '#FFFF7043'],
  ['旅行', '✈️', '#FF42A5F5'],
  ['工作', '💼', '#FF8D6E63'],
  ['学习', '📚', '#FF5C6BC0'],
  ['运动', '🏃', '#FF26A69A'],
  ['健康', '🩺', '#FFEF5350'],
  ['心情', '💭', '#FFAB47BC'],
  ['宠物', '🐾', '#FFA1887F'],
  ['梦想', '🌟', '#FFFFCA28'],
] as const

type Entry = readonly [name: string, emoji: string, color: string]

const toTags = (entries: readonly Entry[], type: string, support: string[] = []) =>
  entries.map(([name, emoji, color], index) => ({
    name,
    calendar_uuid: 0,
    user_id: 0,
    created_at: '2024-01-01 00:00:00.000000',
    updated_at: '2024-01-01 00:00:00.000000',
    attribute: JSON.stringify({ emoji, color }),
    tag_type: [type],
    tag_support: support,
    sort: entries.length - index,
    hot: 1,
  }))

/** The place tells the uuid: add new ones at the end. */
const tags = [
  ...toTags(themes, 'fixed', ['theme']),
  ...toTags(expenseCategories, 'expense'),
  ...toTags(incomeCategories, 'income'),
].map((tag, index) => ({ uuid: firstUuid + index, ...tag }))

export const fixedThemes = tags.slice(0, themes.length)

/** An empty list says that the phone has the newest one. */
export const getFixedTags = ({ params }: Call) => ({
  category: { version: tagsVersion, tags: Number(params.version ?? 0) === tagsVersion ? [] : tags },
})
