import { tagPattern } from '#app/base/hash-tags.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { getAllThemes } from '#app/data/tag/notes-pages.ts'

/** Moves the tags that name themes from the record's text to the record; the first becomes its page. */
export async function fileUnderThemes(record: DbMenstruation, calendar: DbAppsCalendar) {
  const context = record.voiceRecordContext
  const names = context.getTags()
  if (!names.length) return
  const named = (await getAllThemes(calendar)).filter(({ name }) => names.includes(name))
  const inText = named.toSorted((one, other) => names.indexOf(one.name) - names.indexOf(other.name))
  const themes = inText.toSorted((one, other) => Number(other.isUserTheme()) - Number(one.isUserTheme()))
  if (!themes[0]) return
  record.addThemesForTag(themes)
  record.setPageParentTag(themes[0])
  context.say = withoutTags(
    context.say,
    themes.map(({ name }) => name),
  )
}

const tagAndBlank = new RegExp(`${tagPattern.source} ?`, 'g')

const withoutTags = (text: string, names: readonly string[]) =>
  text.replace(tagAndBlank, (tag, name: string) => (names.includes(name) ? '' : tag)).trim()
