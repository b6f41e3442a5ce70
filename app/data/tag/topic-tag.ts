import { generateUniqueId2 } from '#app/base/ids.ts'
import { toBoolean, toText, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { AttributeMixin, getSearchIndexValue } from '#app/data/record/attribute-mixin.ts'
import { DbAttributes } from '#app/data/record/db-attributes.ts'
import { SyncDbInterface } from '#app/data/record/sync-db-interface.ts'
import { defaultThemes } from './default-themes.ts'
import { DbTagAttribute, DbTagType } from './tag-keys.ts'
import { TagTopic } from './tag-topic.ts'

/** The side of a tag that makes it a page: its topic, and the page id under which records are filed. */
export abstract class TopicTag extends AttributeMixin(SyncDbInterface) {
  abstract name: string
  tagType?: string[]

  /** The page id as records hold it, or as the search word that finds them. */
  static getGeneratePageParent(pageId: string, prefix: boolean) {
    return prefix ? getSearchIndexValue(DbAttributes.pageParentId, pageId) : pageId
  }

  hasType(type: string) {
    return this.tagType?.includes(type) ?? false
  }

  addTagType(type: string) {
    this.addTagTypes([type])
  }

  addTagTypes(types: readonly string[]) {
    this.tagType = [...new Set([...(this.tagType ?? []), ...types])]
  }

  removeTagType(type: DbTagType) {
    const others = this.tagType?.filter((other) => other !== type)
    this.tagType = others?.length ? others : undefined
  }

  /** A change of it counts only once it is given back to `setAttrObj`. */
  getTopicKeyword() {
    return this.findAttr(TagTopic) ?? new TagTopic()
  }

  /** The tag stands for a whole list. */
  isAllType() {
    return this.getAttr(DbTagAttribute.isAll, toBoolean) ?? false
  }

  setAllType() {
    this.addTagType(DbTagType.systemType)
    this.setAttr(DbTagAttribute.isAll, true)
  }

  /** One of the app's own pages. */
  isDefaultTheme() {
    return this.getAttr(DbTagAttribute.isDefaultTheme, toBoolean) ?? false
  }

  setDefaultTheme() {
    this.setAttr(DbTagAttribute.isDefaultTheme, true)
  }

  /** The user may choose another kind of page. */
  isChangeTemplate() {
    return this.getAttr(DbTagAttribute.isChangeTemplate, toBoolean) ?? true
  }

  setChangeTemplate() {
    this.setAttr(DbTagAttribute.isChangeTemplate, false)
  }

  /**
   * Pages that everybody has are known by their uuid; a topic that became one later keeps the id it had. The app's own have
   * the same id also where a label had the name before.
   */
  getPageUuid() {
    if (this.isDefaultTheme()) return String(defaultThemes.find(({ name }) => name === this.name)?.uuid ?? this.uuid)
    const own = this.getAttr(DbAttributes.pageParentId, toText)
    return own ?? (this.hasType(DbTagType.fixedTheme) ? String(this.uuid) : undefined)
  }

  /** The page id, made if there is none yet. */
  getCategoryUniqueId({ prefix = true } = {}) {
    return TopicTag.getGeneratePageParent(this.getPageUuid() ?? this.keepNewPageId(), prefix)
  }

  generateNewCategoryUniqueId() {
    const pageId = String(generateUniqueId2())
    this.setAttr(DbAttributes.pageParentId, pageId)
    return pageId
  }

  /** Moves the page, with all its records, from the old tag to this one. */
  copyOldCategoryUniqueId(old: TopicTag) {
    this.setAttr(DbAttributes.pageParentId, old.getPageUuid() ?? String(generateUniqueId2()))
    old.removePageUuid()
  }

  /** Takes over what only another tag of its name says of itself, such as its topic. The page is moved by `refilePage`. */
  takeMissing({ [DbAttributes.pageParentId]: _, ...attributes }: JsonMap) {
    for (const [key, value] of Object.entries(attributes)) if (!this.containsKey(key)) this.setAttr(key, value)
  }

  removePageUuid() {
    this.removeAttr(DbAttributes.pageParentId)
  }

  /** Records are filed under the id at once; if it were lost, they would be gone from the page. */
  private keepNewPageId() {
    const pageId = this.generateNewCategoryUniqueId()
    const isStored = this.localId > 0
    if (isStored) this.save().catch((error) => debugLog('A new page id was not saved', { error, tag: 'tags' }))
    return pageId
  }
}
