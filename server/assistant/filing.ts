import { fileAnew, readerOf, type NamedTheme } from '#protocol/found-themes.ts'
import type { Server } from '../server.ts'
import type { Version } from '../sync/versions.ts'
import { attributesOf, listOf, textOf, themesIn, wordsOf } from './record-text.ts'
import { otherWordFor } from './theme-words.ts'
import { themesOf, type Theme } from './themes.ts'
import { wishesOf } from './wishes.ts'

export interface Filing {
  /** Those that its themes have and its words say: topics are narrowed down by them. */
  keywords: string[]
  /** What the record remembers of it. */
  found: object
  columns: Partial<Version>
  attributes: Record<string, object>
}

/** What changes in a record that is filed by its words; its page stays the one that its writer chose. */
export function filingOf(server: Server, calendarId: number, sent: Version): Filing {
  const [all, text, { found: before }] = [themesOf(server, calendarId), wordsOf(sent), attributesOf(sent)]
  const pages = pagesOf(sent, all)
  const rest = textOf(sent).slice(text.length)
  const { removed, added, found } = fileAnew({ text, rest, pages, found: before }, namedIn(text, all), wishesOf(server, calendarId).sort)
  const namesOf = (ids: string[]) => all.filter(({ pageId }) => ids.includes(pageId)).map(({ name }) => name)
  const theme_uuids = [...without(pages, removed), ...added]
  // The last one may have had another name when the record got it.
  const gone = removed.length && !theme_uuids.length ? themesIn(sent) : namesOf(removed)
  const theme = [...new Set([...without(themesIn(sent), gone), ...namesOf(added)])]
  const classified = classify(sent, theme)
  const read = all.filter(({ pageId }) => theme_uuids.includes(pageId) && found.themes?.includes(pageId))
  const keywords = read.flatMap((theme) => theme.keywords).filter(readerOf(text))
  if (!removed.length && !added.length) return { keywords, found, columns: {}, attributes: classified }
  const columns = { theme, theme_uuids, keywords: without(listOf(sent.keywords), gone) }
  return { keywords, found, columns, attributes: { ...classified, CalendarEventThemes: { themes: theme } } }
}

/** The names of the themes that a record is about. */
export function themesNamed(server: Server, calendarId: number, record: Version) {
  const all = themesOf(server, calendarId)
  const named = new Map(namedIn(wordsOf(record), all))
  return all.flatMap(({ pageId, name }) => (named.has(pageId) ? name : []))
}

function namedIn(text: string, all: Theme[]) {
  const says = readerOf(text)
  return all.flatMap((theme): NamedTheme[] => {
    const word = [theme.name, ...theme.keywords].find(says) ?? otherWordFor(theme.name, text)
    return word ? [[theme.pageId, word]] : []
  })
}

/** The analysis of the record names the same themes; one that is under way will. */
function classify(sent: Version, theme: string[]): Record<string, object> {
  const { GptAnalyzeResults: analysis } = attributesOf(sent)
  return analysis && !Object(analysis).isProgress ? { GptAnalyzeResults: { ...analysis, Classification: theme } } : {}
}

const without = (all: string[], left: string[]) => all.filter((one) => !left.includes(one))

/** Older records have their themes' names alone. */
function pagesOf(sent: Version, all: Theme[]) {
  const pages = listOf(sent.theme_uuids)
  return pages.length ? pages : all.flatMap(({ name, pageId }) => (themesIn(sent).includes(name) ? pageId : []))
}
