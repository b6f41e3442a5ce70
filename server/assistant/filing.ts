import { fileAnew } from '#protocol/found-themes.ts'
import type { Server } from '../server.ts'
import type { Version } from '../sync/versions.ts'
import { attributesOf, listOf, themesIn, wordsOf } from './record-text.ts'
import { themesOf, type Theme } from './themes.ts'
import { wishesOf } from './wishes.ts'
import { isAbout, stands } from './words.ts'

export interface ThemesRead {
  /** All that the calendar has. */
  all: Theme[]
  /** Those that the record is about. */
  named: Theme[]
  /** Those of their keywords that it says: topics are narrowed down by them. */
  keywords: string[]
}

/** Where nobody wants records to be filed, they only leave what their words don't name any more. */
export function readThemes(server: Server, calendarId: number, record: Version): ThemesRead {
  const [all, text] = [themesOf(server, calendarId), wordsOf(record)]
  const { themes: known } = foundBefore(record)
  const { sort } = wishesOf(server, calendarId)
  const named = all.filter((theme) => (sort || known.includes(theme.pageId)) && isAbout(text, theme))
  return { all, named, keywords: named.flatMap(({ keywords }) => keywords.filter((word) => stands(word, text))) }
}

/** What changes in a record that is filed by its words; its page stays the one that its writer chose. */
export function filingOf(sent: Version, { all, named }: ThemesRead) {
  const pages = pagesOf(sent, all)
  const { removed, added, found } = fileAnew(pages, idsOf(named), foundBefore(sent))
  const namesOf = (ids: string[]) => all.filter(({ pageId }) => ids.includes(pageId)).map(({ name }) => name)
  const gone = namesOf(removed)
  const theme = [...new Set([...without(themesIn(sent), gone), ...namesOf(added)])]
  const classified = classify(sent, theme)
  if (!removed.length && !added.length) return { found, columns: {}, attributes: classified }
  const columns = { theme, theme_uuids: [...without(pages, removed), ...added], keywords: without(listOf(sent.keywords), gone) }
  return { found, columns, attributes: { ...classified, CalendarEventThemes: { themes: theme } } }
}

/** The analysis of the record names the same themes; one that is under way will. */
function classify(sent: Version, theme: string[]): Record<string, object> {
  const { GptAnalyzeResults: analysis } = attributesOf(sent)
  return analysis && !Object(analysis).isProgress ? { GptAnalyzeResults: { ...analysis, Classification: theme } } : {}
}

/** Phones may send anything. */
function foundBefore(record: Version) {
  const { themes, filed } = Object(attributesOf(record).found)
  return { themes: listOf(themes), filed: listOf(filed) }
}

const without = (all: string[], left: string[]) => all.filter((one) => !left.includes(one))

const idsOf = (themes: Theme[]) => themes.map(({ pageId }) => pageId)

/** Older records have their themes' names alone. */
function pagesOf(sent: Version, all: Theme[]) {
  const pages = listOf(sent.theme_uuids)
  return pages.length ? pages : idsOf(all.filter(({ name }) => themesIn(sent).includes(name)))
}
