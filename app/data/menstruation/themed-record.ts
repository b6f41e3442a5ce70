import { toBoolean, toInteger, toText } from '#app/base/json.ts'
import { getSearchIndexValue } from '#app/data/record/attribute-mixin.ts'
import { DbAttributes } from '#app/data/record/db-attributes.ts'
import { tags, type DbTags } from '#app/data/tag/db-tags.ts'
import { AnalysedRecord } from './analysed-record.ts'
import { DbMenstruationAttributes } from './attributes.ts'
import { CalendarEventThemes } from './calendar-event-themes.ts'

const join = (...lists: string[][]) => [...new Set(lists.flat())]

export const pageIdOf = (tag: DbTags) => tag.getCategoryUniqueId({ prefix: false })

/** Finds a tag of a calendar by its name or its page id. */
const themeOf = tags.by((tag) =>
  tag.isDelete ? [] : [tag.name, tag.getPageUuid()].map((key) => `${tag.calendarUuid}/${key}`),
)

/** What ties a record to themes, to topic pages and to the record that it follows up. */
export abstract class ThemedRecord extends AnalysedRecord {
  calendarUuid = 0
  /** Names of the theme tags; the same list stands in an attribute. */
  theme: string[] = []
  /** Page ids of the theme tags. */
  themeUuids: string[] = []

  addThemesForTag(tags: readonly DbTags[]) {
    this.addThemes(tags.map(({ name }) => name))
    this.addThemesUuids(tags.map(pageIdOf))
  }

  setThemesForTag(tags: readonly DbTags[]) {
    this.setThemes(tags.map(({ name }) => name))
    this.themeUuids = tags.map(pageIdOf)
  }

  /** Their names alone; the pages of the record stay. */
  setThemes(names: string[]) {
    this.setAttrObj(new CalendarEventThemes(names))
    this.theme = names
  }

  addThemes(names: readonly string[]) {
    this.setThemes(join(this.storedThemes, [...names]))
  }

  addThemesUuids(pageIds: readonly string[]) {
    this.themeUuids = join(this.themeUuids, [...pageIds])
  }

  getAllThemesUuid(): string[] {
    return this.themeUuids.length ? this.themeUuids : this.getAllThemes().map(pageIdOf)
  }

  /** Those that the calendar still has. */
  getAllThemes(): DbTags[] {
    const keys = this.themeUuids.length ? this.themeUuids : join(this.theme, this.storedThemes)
    return [...new Set(keys.flatMap((key) => themeOf(`${this.calendarUuid}/${key}`) ?? []))]
  }

  getFirstTheme(): DbTags | undefined {
    return this.getAllThemes()[0]
  }

  setPageParent(pageId: string) {
    this.setAttr(DbAttributes.pageParentId, pageId)
  }

  setPageParentTag(tag: DbTags) {
    this.setPageParent(pageIdOf(tag))
  }

  /** The uuid of the record that this one follows up. */
  getParentUuid(): number | undefined {
    return this.getAttr(DbAttributes.parentId, toInteger)
  }

  setParentUuid(uuid: number) {
    this.setAttr(DbAttributes.parentId, uuid)
  }

  /** The search word that all follow-up notes of the same record have. */
  getSearchParentValue(): string {
    return getSearchIndexValue(DbAttributes.parentId, this.getParentUuid() ?? this.setUuid())
  }

  isTop(): boolean {
    return this.getAttr(DbAttributes.isTop, toBoolean) ?? false
  }

  setTop(isTop: boolean) {
    if (isTop) this.setAttr(DbAttributes.isTop, true)
    else this.removeAttr(DbAttributes.isTop)
  }

  getCommentCount(): number {
    return this.getAttr(DbAttributes.commentCount, toInteger) ?? 0
  }

  setCommentCount(count: number) {
    this.setAttr(DbAttributes.commentCount, count)
  }

  /** The physical tag, or the code, that leads to this record. */
  getTagId(): string | undefined {
    return this.getAttr(DbAttributes.nfcId, toText)
  }

  /** Takes the place of an earlier one. */
  bindTag(tagId: string) {
    this.setAttr(DbAttributes.nfcId, tagId)
  }

  getIconString(): string | undefined {
    return this.getAttr(DbMenstruationAttributes.icon, toText)
  }

  setIconString(icon: string | undefined) {
    if (icon) this.setAttr(DbMenstruationAttributes.icon, icon)
    else this.removeAttr(DbMenstruationAttributes.icon)
  }

  private get storedThemes() {
    return this.findAttr(CalendarEventThemes)?.themes ?? []
  }
}
