import { tagPattern, toTagName } from '#app/base/hash-tags.ts'
import { toMap } from '#app/base/json.ts'
import { getCalendar, type DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { rememberFound } from '#app/data/menstruation/keep-findings.ts'
import { pageIdOf } from '#app/data/menstruation/themed-record.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { getAllThemes } from '#app/data/tag/notes-pages.ts'
import { fileAnew, readerOf, type NamedTheme } from '#protocol/found-themes.ts'

/**
 * Moves the tags that name themes from the record's text to the record; the first becomes its page. Whoever writes nothing
 * but tags still reads what he wrote.
 */
export async function fileUnderThemes(record: DbMenstruation, calendar: DbAppsCalendar) {
  const context = record.voiceRecordContext
  const names = context.getTags()
  if (!names.length) return
  const placeOf = ({ name }: DbTags) => names.indexOf(toTagName(name))
  const named = (await getAllThemes(calendar)).filter((theme) => placeOf(theme) >= 0)
  const inText = named.toSorted((one, other) => placeOf(one) - placeOf(other))
  const themes = inText.toSorted((one, other) => Number(other.isUserTheme()) - Number(one.isUserTheme()))
  if (!themes[0]) return
  record.addThemesForTag(themes)
  record.setPageParentTag(themes[0])
  const rest = withoutTags(
    context.say,
    themes.map(({ name }) => toTagName(name)),
  )
  const isTagsAlone = !rest && !context.images.length && !context.isAudio()
  context.say = isTagsAlone ? context.say.trim() : rest
}

/**
 * Files a private record under the themes that the assistant has named, as the server does with all others. Answers with
 * those of their keywords that the record says.
 */
export async function fileAsRead(record: DbMenstruation, names: readonly string[]) {
  const calendar = getCalendar(record.calendarUuid)!
  const named = (await getAllThemes(calendar)).filter(({ name }) => names.includes(name))
  refile(record, named, calendar.isAiCategory())
  const themes = named.filter((theme) => record.getAllThemes().includes(theme))
  return wordsIn(record, themes.flatMap(keywordsOf))
}

/** Nobody reads the words that now stand in the record: it leaves the themes whose words are gone. */
export const leaveThemes = (record: DbMenstruation) => refile(record, [], false)

function refile(record: DbMenstruation, named: readonly DbTags[], isWanted: boolean) {
  const { themes, filed, ...others } = toMap(record.attrMap.found) ?? {}
  const before = { text: record.say, pages: record.getAllThemesUuid(), found: { themes, filed } }
  const words = named.map((theme): NamedTheme => [pageIdOf(theme), wordsIn(record, [theme.name, ...keywordsOf(theme)])[0] ?? ''])
  const { removed, added, found } = fileAnew(before, words, isWanted)
  rememberFound(record, { ...others, ...found })
  if (!removed.length && !added.length) return
  const gone = record.getAllThemes().filter((theme) => removed.includes(pageIdOf(theme)))
  const stay = record.getAllThemes().filter((theme) => !gone.includes(theme))
  record.setThemesForTag([...stay, ...named.filter((theme) => added.includes(pageIdOf(theme)))])
  record.keywords = record.keywords.filter((word) => !gone.some(({ name }) => name === word))
}

const keywordsOf = (theme: DbTags) => theme.getTopicKeyword().keywords

const wordsIn = ({ say }: DbMenstruation, words: readonly string[]) => words.filter(readerOf(say))

const tagAndBlank = new RegExp(`${tagPattern.source} ?`, 'g')

const withoutTags = (text: string, names: readonly string[]) =>
  text.replace(tagAndBlank, (tag, name: string) => (names.includes(name) ? '' : tag)).trim()
