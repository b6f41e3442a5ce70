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
  const { themes: known = [] } = Object(attributesOf(record).found)
  const { sort } = wishesOf(server, calendarId)
  const named = all.filter((theme) => (sort || known.includes(theme.pageId)) && isAbout(text, theme))
  return { all, named, keywords: named.flatMap(({ keywords }) => keywords.filter((word) => stands(word, text))) }
}

/** What changes in a record that is filed by its words; its page stays the one that its writer chose. */
export function filingOf(sent: Version, { all, named }: ThemesRead) {
  const { found: before, GptAnalyzeResults: analysis } = attributesOf(sent)
  const pages = pagesOf(sent, all)
  const { removed, added, found } = fileAnew(pages, idsOf(named), Object(before))
  const without = (names: string[]) => names.filter((name) => !all.some((theme) => theme.name === name && removed.includes(theme.pageId)))
  const news = named.filter(({ pageId }) => added.includes(pageId)).map(({ name }) => name)
  const theme = [...new Set([...without(themesIn(sent)), ...news])]
  const classified = isDone(analysis) && { GptAnalyzeResults: { ...analysis, Classification: theme } }
  if (!removed.length && !added.length) return { found, columns: {}, attributes: { ...classified } }
  const theme_uuids = [...pages.filter((id) => !removed.includes(id)), ...added]
  const columns = { theme, theme_uuids, keywords: without(listOf(sent.keywords)) }
  return { found, columns, attributes: { ...classified, CalendarEventThemes: { themes: theme } } }
}

const idsOf = (themes: Theme[]) => themes.map(({ pageId }) => pageId)

/** Older records have their themes' names alone. */
function pagesOf(sent: Version, all: Theme[]) {
  const pages = listOf(sent.theme_uuids)
  return pages.length ? pages : idsOf(all.filter(({ name }) => themesIn(sent).includes(name)))
}

const isDone = (analysis: unknown): analysis is object => !!analysis && !Object(analysis).isProgress
