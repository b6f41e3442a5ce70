import { dayEnd, dayStart, type Day, type WallTime } from '#app/base/time.ts'
import { DbAppsFormName } from '#app/data/apps/db-apps-form-name.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbCalendarEvents, EventType } from '#app/data/events/db-calendar-event.ts'
import { dbMenstruations, dbWhereMenstruation, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { tagNamed, tagsOfType } from '#app/data/tag/calendar-tags.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { getUserRoles } from '#app/services/calendars/user-calendars.ts'
import { and, not, or } from '#app/store/condition.ts'
import { noteForms } from '#protocol/names.ts'

interface Place {
  uuid: number
}

interface Range {
  startDate?: WallTime
  endDate?: WallTime
}

/** The diary entries of a topic; on the diary's own page also those that lie nowhere else. */
export function buildQuery(page: DbTags, calendar: DbAppsCalendar, { startDate, endDate }: Range = {}) {
  return dbWhereMenstruation(calendar).where(
    { isDelete: false, formName: 'calendar_journal' },
    ({ date }) => date.between(startDate, endDate),
    ({ themeUuids }) => isFiledOn(themeUuids, page),
  )
}

interface Bookkeeping {
  formName?: readonly DbAppsFormName[]
  /** The first and the last of them, both whole. */
  days?: readonly [first: Day, last: Day]
}

/** What a topic's account book holds: incomes, expenses or both. */
export const buildPageAccoutingQuery = (
  { uuid: calendarUuid }: Place,
  page: DbTags,
  { formName: forms = [DbAppsFormName.accountingIncome, DbAppsFormName.accountingExpense], days }: Bookkeeping = {},
) =>
  dbMenstruations.where(
    { calendarUuid, isDelete: false },
    ({ formName }) => formName.isIn(forms),
    ({ date }) => date.between(days && dayStart(days[0]), days && dayEnd(days[1])),
    ({ themeUuids }) => isOnPage(themeUuids, page),
  )

const galleryForms = [DbAppsFormName.voiceRecordImage, DbAppsFormName.voiceRecordVideo]

/**
 * The photos and films of a topic, on the calendar's own page all of them, whatever else they are filed under. With names
 * those that lie under one of these tags; the topic's own name is a mere word there.
 */
export function buildPageGalleryQuery({ uuid: calendarUuid }: Place, page: DbTags, names: readonly string[] = []) {
  const tagOf = (name: string) => (name === page.name ? undefined : tagNamed(calendarUuid, name))
  return dbMenstruations.where(
    { calendarUuid, isDelete: false },
    ({ formName, recordType }) => or(formName.isIn(galleryForms), ...galleryForms.map((form) => recordType.has(form))),
    ({ themeUuids }) => (page.isDefaultTheme() ? and() : isOnPage(themeUuids, page)),
    (record) => (names.length ? or(...names.map((name) => isTagged(record, tagOf(name), [name]))) : and()),
  )
}

/** The countdowns of a topic, those that are pinned first; on the built-in page also those that lie nowhere else. */
export const buildEventQuery = (page: DbTags, { uuid: calendarUuid }: Place) =>
  dbCalendarEvents
    .where({ calendarUuid, isDelete: false })
    .where(({ eventType }) => eventType.has(EventType.countdownDays), ({ themeUuids }) => isFiledOn(themeUuids, page))
    .sort('-isPinToTop', 'deadTime')

/** What was filed under a topic that is deleted, or shows other things by now, lies on the built-in page: else nobody would see it. */
function isFiledOn(themeUuids: typeof dbMenstruations.tests.themeUuids, page: DbTags) {
  const isHere = isOnPage(themeUuids, page)
  if (!page.isDefaultTheme()) return isHere
  const { template } = page.getTopicKeyword()
  const topics = tagsOfType(page.calendarUuid, DbTagType.userTheme).filter((topic) => topic.getTopicKeyword().template === template)
  return or(isHere, not(or(...topics.flatMap((topic) => topic.getPageUuid() ?? []).map((pageId) => themeUuids.has(pageId)))))
}

function isOnPage(themeUuids: typeof dbMenstruations.tests.themeUuids, page: DbTags) {
  const isFiled = themeUuids.has(page.getCategoryUniqueId({ prefix: false }))
  return page.isDefaultTheme() ? or(themeUuids.isEmpty(), isFiled) : isFiled
}

/** The texts, photos and voice notes of a topic or a tag; what the user made himself is narrowed down by the keywords. */
export function buildNotesMenstruationsQuery(page: DbTags | undefined, names: readonly string[], calendar: Place) {
  const keywords = names.filter((name) => name !== '全部')
  return page ? notesIn(calendar).where((record) => isOfPage(record, page, keywords)) : buildTaggedQuery(page, keywords, calendar)
}

/** How many notes each of these topics has, or each of these tags. */
export const countNotes = (pages: readonly DbTags[], calendar: Place) =>
  notesIn(calendar).countEach(pages.map((page) => (record) => isOfPage(record, page, page.getTopicKeyword().keywords)))

/** The texts, photos and voice notes that are filed under the tag or have one of the keywords; without both, all. */
export function buildTaggedQuery(tag: DbTags | undefined, names: readonly string[], calendar: Place) {
  const notes = notesIn(calendar)
  return tag || names.length ? notes.where((record) => isTagged(record, tag, names)) : notes
}

const notesIn = (calendar: Place) =>
  dbWhereMenstruation(calendar).where({ isDelete: false }, ({ formName }) => formName.isIn(noteForms))

/** The records of all calendars that the user belongs to. */
function recordsOfUser() {
  const calendars = getUserRoles().flatMap(({ calendarUuid }) => calendarUuid ?? [])
  return dbMenstruations.where({ isDelete: false }, ({ calendarUuid }) => calendarUuid.isIn(calendars))
}

/** Those of one type, the latest first. */
export const recordsOfForm = (formName: string) => recordsOfUser().where({ formName }).sort('-date', '-localId')

/** What the user has said or written in all his calendars, by date; with themes, what belongs to one of them. */
export function buildSpokenQuery(themes: readonly DbTags[], { startDate, endDate }: Range) {
  const spoken = recordsOfUser()
    .where(({ recordType }) => recordType.has('voice_record'), ({ date }) => date.between(startDate, endDate))
    .sort('date', 'localId')
  return themes.length ? spoken.where((record) => or(...themes.map((theme) => isTagged(record, theme, [])))) : spoken
}

function isOfPage(record: typeof dbMenstruations.tests, page: DbTags, keywords: readonly string[]) {
  if (!isOwnPage(page)) return isTagged(record, page, keywords)
  const isFiled = isTagged(record, page, [])
  return keywords.length ? and(isFiled, hasOneOf(record, keywords)) : isFiled
}

/** A topic is a place: records are filed there. A tag is also a word that they carry. */
function isTagged(record: typeof dbMenstruations.tests, tag: DbTags | undefined, names: readonly string[]) {
  const isWord = tag && (tag.isUserTag() || !isOwnPage(tag))
  const hasKeyword = hasOneOf(record, isWord ? [...names, tag.name] : names)
  const pageId = tag?.getPageUuid()
  return pageId ? or(record.themeUuids.has(pageId), hasKeyword) : hasKeyword
}

/** The texts, photos and voice notes of the calendar that have a word in common with the record. */
export function buildRelatedQuery({ calendarUuid, indexWords, keywords }: DbMenstruation) {
  const names = [...new Set([...indexWords, ...keywords])]
  return dbMenstruations.where({ calendarUuid, isDelete: false }, ({ formName }) => formName.isIn(noteForms)).where((record) =>
    or(...names.flatMap((name) => [record.indexWords.has(name), record.keywords.has(name)])),
  )
}

const isOwnPage = (tag: DbTags) => (tag.isUserTag() || tag.isUserTheme()) && !tag.isFixedTheme()

const hasOneOf = ({ keywords }: typeof dbMenstruations.tests, names: readonly string[]) =>
  or(...new Set(names).values().map((name) => keywords.has(name)))
