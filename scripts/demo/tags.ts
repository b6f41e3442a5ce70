/*
 * Makes the demo's own tags, fetches the server's themes and keeps two built-in tags with fixed
 * ids. makeTags() builds the family's tags through makeTag(), which also enters each by name in
 * made, where tagNamed() finds it later. Plans and health records refer to some of these tags by
 * name, so a new name here has to be carried over there.
 */
import type { JsonMap } from '#app/base/json.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { ThemesTemplate } from '#app/data/tag/tag-topic.ts'
import { paths } from '#protocol/names.ts'
import { at } from './days.ts'
import type { Family, Person, Place } from './family.ts'
import { newId } from './ids.ts'

/** The app makes these by itself, with the same ids everywhere. */
const builtIn = (name: string, uuid: number) => {
  // The fixed id is not drawn from newId(), so these tags do not move the ids of others.
  const tag = DbTags.of({ name, uuid })
  tag.setDefaultTheme()
  return tag
}

export const pages = {
  diary: builtIn('日记', 2222222201),
  countdown: builtIn('倒计时', 2222222205),
}

/** The themes that the server has for everybody, by name. */
export async function fetchThemes({ client }: Person) {
  const { category } = await client.call(paths.allCategories)
  const tags = (category.tags as JsonMap[]).map((json) => DbTags.fromJson(json))
  // Of two themes with the same name, the later one stays in the map.
  return new Map(tags.map((tag) => [tag.name, tag]))
}

/**
 * Lives as long as the process and holds only what makeTag() made; neither the server's themes nor
 * pages are in it.
 */
const made = new Map<string, DbTags>()

/**
 * Throws instead of answering undefined, so a misspelt name or a call before makeTags() shows at
 * once.
 */
export function tagNamed(name: string) {
  const tag = made.get(name)
  if (!tag) throw new Error(`There is no tag ${name} yet`)
  return tag
}

/**
 * Keywords count only together with a template; without one, makeTag() leaves them out.
 */
interface NewTag {
  name: string
  types: string[]
  emoji: string
  color: number
  template?: ThemesTemplate
  keywords?: string[]
  isNumber?: boolean
}

function makeTag(
  owner: Person,
  place: Place,
  { name, types, emoji, color, template, keywords = [], isNumber }: NewTag,
) {
  const home = { calendarUuid: place.uuid, calendarId: place.id, userId: owner.userId }
  const tag = DbTags.of({
    ...home,
    name,
    uuid: newId(),
    tagType: types,
    tagSupport: isNumber ? ['num'] : [],
    createdAt: at(400, 0),
    updatedAt: at(400, 0),
  })
  tag.setEmoji(emoji)
  tag.setColor(color)
  // A second id besides the uuid: every tag made uses up two of the block, and one more tag shifts
  // the ids after it.
  tag.setAttr('page_parent_id_index', String(newId()))
  if (template) tag.setAttrObj(Object.assign(tag.getTopicKeyword(), { template, keywords }))
  made.set(name, tag)
  return tag
}

const userTheme = [DbTagType.userTheme, DbTagType.voiceRecord]

/** What the mother writes down in numbers. */
const healthKeywords = ['体重', '跑步', '步行', '喝水']

/** The tags of the mother's own calendar, and those that the family shares. */
export function makeTags({ mother, baby, couple }: Family) {
  // The tasks in plans.ts carry these three names as their tags. Name and emoji belong together by
  // position.
  const lists = ['家里的事', '购物清单', '出门准备'].map((name, index) => {
    const emoji = ['🏠', '🛒', '🧳'][index]!
    return makeTag(mother, mother.home, { name, types: [DbTagType.task], emoji, color: 0xff4db6ac })
  })
  // Each health keyword serves twice: as a keyword of 健身打卡 and as a number tag of its own.
  return [
    ...lists,
    makeTag(mother, mother.home, {
      name: '纪念日',
      types: [DbTagType.countdownDays],
      emoji: '💕',
      color: 0xfff06292,
    }),
    makeTag(mother, mother.home, {
      name: '读书笔记',
      types: userTheme,
      emoji: '📖',
      color: 0xff7986cb,
      template: ThemesTemplate.tags,
      keywords: ['碎碎念', '小确幸'],
    }),
    makeTag(mother, mother.home, {
      name: '健身打卡',
      types: userTheme,
      emoji: '💪',
      color: 0xff81c784,
      template: ThemesTemplate.tags,
      keywords: healthKeywords,
    }),
    ...healthKeywords.map((name) =>
      makeTag(mother, mother.home, { name, types: [DbTagType.voiceRecord], emoji: '📊', color: 0xff81c784, isNumber: true }),
    ),
    makeTag(mother, baby, {
      name: '团团成长册',
      types: userTheme,
      emoji: '🐣',
      color: 0xffffb74d,
      template: ThemesTemplate.gallery,
    }),
    makeTag(mother, couple, {
      name: '周末去哪儿',
      types: userTheme,
      emoji: '🚗',
      color: 0xff4fc3f7,
      template: ThemesTemplate.tags,
    }),
  ]
}
