import { fixedThemes } from '../catalogue/fixed-tags.ts'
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
  const tags = sql.all`SELECT content FROM rows WHERE kind = 'DbTags' AND calendar_id = ${calendarId}`.map(
    ({ content }) => JSON.parse(String(content)) as Version,
  )
  const living = tags.filter(({ is_delete }) => !is_delete)
  const isKnown = (theme: Version) => tags.some(({ uuid }) => uuid === theme.uuid) || living.some(({ name }) => name === theme.name)
  const { hideUserPages } = Object(attributesOf(rowWithId(server, calendarId)?.version ?? {}).ThimbrelNotesPages)
  const isShown = (tag: Version) => isFixed(tag) || (isTopic(tag) && !listOf(hideUserPages).includes(String(tag.name)))
  return [...living.filter(isShown), ...fixedThemes.filter((theme) => !isKnown(theme))].flatMap(toTheme)
}

const typesOf = ({ tag_type }: Version) => [tag_type ?? []].flat()
const isTopic = (tag: Version) => typesOf(tag).includes('userTheme')
const isFixed = (tag: Version) => typesOf(tag).includes('fixed') || fixedThemes.some(({ name }) => name === tag.name)

/** The app's own pages are none. */
function toTheme(tag: Version): Theme[] {
  const { is_default_theme, page_parent_id_index, TagTopic } = attributesOf(tag)
  const pageId = page_parent_id_index ?? (isFixed(tag) ? tag.uuid : undefined)
  if (is_default_theme || !pageId) return []
  return [{ pageId: String(pageId), name: String(tag.name), keywords: listOf(Object(TagTopic).keywords) }]
}
