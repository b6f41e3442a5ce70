import { dbTags, type DbTags } from '#app/data/tag/db-tags.ts'
import type { DbCalendarEvent } from './db-calendar-event.ts'

/** The tag that a countdown's parent names, where it names one. */
export async function getCountdownCategory({ parentId }: DbCalendarEvent): Promise<DbTags | undefined> {
  if (!parentId) return undefined
  return dbTags.where({ isDelete: false }, ({ words }) => words.has(String(parentId))).first()
}
