import type { WallTime } from '#app/base/time.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbWhereMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { or } from '#app/store/condition.ts'

const noteForms = ['voice_record', '', 'voice_record_image', 'voice_record_video', 'voice_record_audio']

interface Range {
  startDate?: WallTime
  endDate?: WallTime
}

/** The diary entries of a topic; those without a topic lie on the diary's own page. */
export function buildQuery(page: DbTags, calendar: DbAppsCalendar, { startDate, endDate }: Range = {}) {
  const pageId = page.getCategoryUniqueId({ prefix: false })
  const entries = dbWhereMenstruation(calendar).where(
    { isDelete: false, formName: 'calendar_journal' },
    ({ date }) => date.between(startDate, endDate),
  )
  return entries.where(({ themeUuids }) =>
    page.isDefaultTheme() ? or(themeUuids.isEmpty(), themeUuids.has(pageId)) : themeUuids.has(pageId),
  )
}

/** The texts, photos and voice notes of a topic, narrowed down to those with one of the keywords. */
export function buildNotesMenstruationsQuery(
  page: DbTags | undefined,
  names: readonly string[],
  calendar: { uuid: number },
) {
  const all = dbWhereMenstruation(calendar).where({ isDelete: false })
  const notes = all.where(({ formName }) => formName.isIn(noteForms))
  const keywords = names.filter((name) => name !== '全部')
  const isOwnPage = page && (page.isUserTag() || page.isUserTheme()) && !page.isFixedTheme()
  if (!isOwnPage) return withKeyword(notes, page ? [...keywords, page.name] : keywords)
  const pageId = page.getCategoryUniqueId({ prefix: false })
  return withKeyword(
    notes.where(({ themeUuids }) => themeUuids.has(pageId)),
    keywords,
  )
}

const withKeyword = (notes: ReturnType<typeof dbWhereMenstruation>, names: readonly string[]) =>
  names.length ? notes.where(({ keywords }) => or(...names.map((name) => keywords.has(name)))) : notes
