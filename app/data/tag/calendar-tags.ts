import { tags, type DbTags } from './db-tags.ts'

/** The calendar's tags of any of these types, from memory. */
export const tagsOfType = (calendarUuid: number, ...types: string[]): DbTags[] =>
  tags.all.filter((tag) => isIn(tag, calendarUuid) && types.some((type) => tag.hasType(type)))

export const tagNamed = (calendarUuid: number, name: string): DbTags | undefined =>
  tags.all.find((tag) => isIn(tag, calendarUuid) && tag.name === name)

/** A topic that gets another name becomes another tag, and takes its page along. */
export const tagOfPage = (calendarUuid: number, pageId: string): DbTags | undefined =>
  tags.all.find((tag) => isIn(tag, calendarUuid) && tag.getPageUuid() === pageId)

export const isIn = (tag: DbTags, calendarUuid: number) => tag.calendarUuid === calendarUuid && !tag.isDelete
