import type { JsonMap } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { tagNamed } from './calendar-tags.ts'
import { dbTags, DbTags } from './db-tags.ts'
import { builtInPages, defaultThemes, getDefaultPageTemplate } from './default-themes.ts'
import { DbTagType } from './tag-keys.ts'

/**
 * Stores the tags whose names the calendar doesn't have yet. They carry no time of change, so that
 * what other phones made of the same pages stands.
 */
const putMissingPages = defineProcedure('putMissingPages', (tx, tags: JsonMap[]) => {
  for (const tag of tags.map((json) => DbTags.fromJson(json))) {
    const { calendarUuid, name } = tag
    if (!tx.count(dbTags.where({ calendarUuid, name, isDelete: false }))) tx.put(tag)
  }
})

/** The tags behind these pages, in the order of the names; pages without one get it. */
export async function getPageTags(calendar: DbAppsCalendar, names: readonly string[]): Promise<DbTags[]> {
  const find = () => names.flatMap((name) => tagNamed(calendar.uuid, name) ?? [])
  const missing = names.filter((name) => !tagNamed(calendar.uuid, name))
  if (missing.length) await putMissingPages(missing.map((name) => newPage(calendar, name).toJson()))
  const pages = find()
  const unmarked = pages.filter((tag) => builtInPages.includes(tag.name) && !tag.isDefaultTheme())
  await Promise.all(unmarked.map((tag) => markBuiltIn(tag).save()))
  return pages
}

function newPage(calendar: DbAppsCalendar, name: string) {
  const theme = defaultThemes.find((theme) => theme.name === name)
  const tag = DbTags.of({
    name,
    uuid: theme?.uuid ?? 0,
    userId: getUserId(),
    calendarId: calendar.remoteId ?? 0,
    calendarUuid: calendar.uuid,
    tagType: [DbTagType.userTheme, DbTagType.voiceRecord],
  })
  tag.setUuid()
  if (builtInPages.includes(name)) return markBuiltIn(tag)
  tag.generateNewCategoryUniqueId()
  return dress(tag)
}

function markBuiltIn(tag: DbTags) {
  tag.setChangeTemplate()
  tag.setDefaultTheme()
  const topic = tag.getTopicKeyword()
  topic.template = getDefaultPageTemplate(tag.name)
  tag.setAttrObj(topic)
  return dress(tag)
}

/** What the user chose stays. */
function dress(tag: DbTags) {
  const theme = defaultThemes.find(({ name }) => name === tag.name)
  tag.setEmoji(tag.getEmoji() ?? theme?.emoji)
  tag.setColor(tag.getColor() ?? theme?.color)
  return tag
}
