import type { Color } from '#app/base/colors.ts'
import { dbAppsCalendars } from '#app/data/calendar/db-apps-calendar.ts'
import { putChanged } from '#app/data/record/put-changed.ts'
import { joinValues } from '#app/store/merge.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import type { Transaction } from '#app/store/transaction.ts'
import { BudgetSettings } from './budget-settings.ts'
import { dbTags, DbTags } from './db-tags.ts'
import { changeThemePages } from './notes-pages.ts'
import { fileByWord, refilePage } from './refile-page.ts'
import { DbTagType } from './tag-keys.ts'
import type { ThemesTemplate } from './tag-topic.ts'

/** A topic is a page of the notes; a user's tag gathers photos. */
export type TopicType = typeof DbTagType.userTheme | typeof DbTagType.userTags

export interface TopicChoice {
  name: string
  emoji: string
  color?: Color
  keywords: readonly string[]
  template?: ThemesTemplate
}

interface TopicToSave {
  type: TopicType
  calendarUuid: number
  calendarId: number
  userId: number
  /** The tag that is changed; without it one is made. */
  localId?: number
  /** What was left alone is left out: others may have changed it. */
  choice: Partial<TopicChoice>
  /** The keywords that stood there when the choice began: what others have added or taken off since stands, too. */
  before?: readonly string[]
}

/** Answers with the tag's local id, or with nothing when another topic has the name. */
export const saveTopic = defineProcedure('saveTopic', (tx, given: TopicToSave) => {
  const { type, localId, choice, before, calendarUuid } = given
  const edited = localId ? tx.get(dbTags, localId) : undefined
  const name = choice.name ?? edited!.name
  const isNamed = name !== edited?.name
  const holder = isNamed ? tx.first(dbTags.where({ calendarUuid, name, isDelete: false }).sort('-updatedAt')) : edited
  const isTaken = edited ? holder?.isUserTheme() || holder?.isUserTag() : holder?.hasType(type)
  if (isNamed && isTaken) return undefined
  const tag = holder ?? newTag(given, name, edited)
  tag.addTagType(type)
  if (edited && isNamed) moveTopic(tx, edited, tag, type)
  dress(tag, choice, before)
  // Notes that carry the name as a word stand there from the start.
  if (!edited && type === DbTagType.userTheme) fileByWord(tx, { calendarUuid, word: name, pageId: tag.getPageUuid()! })
  const saved = putChanged(tx, tag)
  if (type === DbTagType.userTheme) listPage(tx, calendarUuid, name, edited?.name)
  return saved
})

/** Under its new name a topic looks as before. What else the old tag is used for stays with the old name. */
function newTag({ calendarUuid, calendarId, userId }: TopicToSave, name: string, edited?: DbTags) {
  const { attribute = '{}', icon, tagSupport = [] } = edited ?? {}
  return DbTags.of({ name, calendarUuid, calendarId, userId, attribute, icon, tagSupport })
}

/** Its look and the records go along; those that the new tag had already are on the same page from now on. */
function moveTopic(tx: Transaction, old: DbTags, tag: DbTags, type: TopicType) {
  const { calendarUuid } = tag
  const pageIds = [old.getPageUuid(), tag.getPageUuid()]
  tag.copyOldCategoryUniqueId(old)
  dress(tag, { emoji: old.getEmoji(), color: old.getColor(), ...old.getTopicKeyword() })
  const budget = old.findAttr(BudgetSettings)
  if (budget) tag.setAttrObj(budget)
  old.removeTagType(type)
  putChanged(tx, old)
  const pageId = tag.getPageUuid()!
  for (const from of pageIds) refilePage(tx, { calendarUuid, from, to: pageId })
  if (type === DbTagType.userTags) fileByWord(tx, { calendarUuid, word: old.name, pageId })
}

function dress(tag: DbTags, { emoji, color, keywords, template }: Partial<TopicChoice>, before?: readonly string[]) {
  if (!tag.getPageUuid()) tag.generateNewCategoryUniqueId()
  if (emoji) tag.setEmoji(emoji)
  if (color !== undefined) tag.setColor(color)
  if (!keywords && !template) return
  const topic = tag.getTopicKeyword()
  const { keywords: theirs } = topic
  topic.keywords = [...joinValues({ known: [before ?? theirs], ours: keywords ?? theirs, theirs })]
  topic.template = template ?? topic.template
  tag.setAttrObj(topic)
}

/** A new page comes last; one with a new name stays where it was, hidden or not. */
function listPage(tx: Transaction, calendarUuid: number, name: string, before = name) {
  const calendar = tx.first(dbAppsCalendars.where({ uuid: calendarUuid }))
  const isChanged = calendar && changeThemePages(calendar, (pages) => pages.putPage(name, before))
  if (isChanged) putChanged(tx, calendar)
}
