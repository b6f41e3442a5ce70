/*
 * Lists the pages under which a calendar's records can be filed, from its stored tags and the
 * catalogue of fixed themes. themesOf reads the tags that aren't deleted, leaves out topics that
 * the calendar hides and adds the fixed themes it doesn't know yet; toTheme then turns each into a
 * page or drops it.
 */
import { fixedThemes } from '../catalogue/fixed-tags.ts'
import { themesOfCalendar, wordsOfTheme } from '../limits.ts'
import type { Server } from '../server.ts'
import { rowWithId } from '../sync/rows.ts'
import type { Version } from '../sync/versions.ts'
import { attributesOf, listOf } from './record-text.ts'

/** A page under which records are filed. */
export interface Theme {
  pageId: string
  name: string
  keywords: string[]
}

/**
 * The visible topics of a calendar and the themes that everybody has, as its members' phones list them: these get the
 * latter from the catalogue, unless somebody has deleted them.
 */
export function themesOf(server: Server, calendarId: number): Theme[] {
  const { sql } = server.database
  // The first half is cut off at themesOfCalendar, so the second fetches tags with a fixed name
  // regardless of that limit, and UNION drops what both have found. instr only finds the word
  // somewhere in the text; isShown checks the type itself.
  const tags = sql.all`SELECT content, updated_at FROM (SELECT content, updated_at FROM rows INDEXED BY themes_of_calendar
      WHERE kind = 'DbTags' AND calendar_id = ${calendarId} AND (instr(content, '"userTheme"') OR instr(content, '"fixed"'))
      AND NOT content ->> 'is_delete' ORDER BY updated_at LIMIT ${themesOfCalendar})
    UNION SELECT content, updated_at FROM rows INDEXED BY tags_by_name WHERE kind = 'DbTags' AND calendar_id = ${calendarId}
      AND content ->> 'name' IN (SELECT value FROM json_each(${fixedNames})) AND NOT content ->> 'is_delete'
    ORDER BY updated_at`.map(({ content }) => JSON.parse(String(content)) as Version)
  // The uuid is looked up without regard to is_delete, so a fixed theme that was deleted counts as
  // known and isn't added again.
  const isKnown = ({ uuid, name }: Version) =>
    tags.some((tag) => tag.name === name) ||
    sql.get`SELECT 1 FROM rows WHERE kind = 'DbTags' AND uuid = ${Number(uuid)} AND calendar_id = ${calendarId}`
  const { hideUserPages } = Object(attributesOf(rowWithId(server, calendarId)?.version ?? {}).ThimbrelNotesPages)
  const isShown = (tag: Version) => isFixed(tag) || (isTopic(tag) && !listOf(hideUserPages).includes(String(tag.name)))
  return [...tags.filter(isShown), ...fixedThemes.filter((theme) => !isKnown(theme))].flatMap(toTheme)
}

const fixedNames = JSON.stringify(fixedThemes.map(({ name }) => name))

const typesOf = ({ tag_type }: Version) => [tag_type ?? []].flat()
const isTopic = (tag: Version) => typesOf(tag).includes('userTheme')
const isFixed = (tag: Version) => typesOf(tag).includes('fixed') || fixedThemes.some(({ name }) => name === tag.name)

/** The app's own pages are none. */
function toTheme(tag: Version): Theme[] {
  const { is_default_theme, page_parent_id_index, TagTopic } = attributesOf(tag)
  // A fixed tag without a page of its own goes by its uuid; a topic without one is dropped.
  const pageId = page_parent_id_index ?? (isFixed(tag) ? tag.uuid : undefined)
  if (is_default_theme || !pageId) return []
  return [{ pageId: String(pageId), name: String(tag.name), keywords: listOf(Object(TagTopic).keywords).slice(0, wordsOfTheme) }]
}
