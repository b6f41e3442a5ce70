import { getColor, toHex, type Color } from '#app/base/colors.ts'
import { clearNullValue, toBoolean, toInteger, toList, toText, type JsonMap } from '#app/base/json.ts'
import { syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { Mirror } from '#app/store/mirror.ts'
import { required } from '#app/data/user/required.ts'
import { nameWords } from '#app/data/words/name-words.ts'
import { defineCollection } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'
import { DbTagAttribute, DbTagType } from './tag-keys.ts'
import { TopicTag } from './topic-tag.ts'

/** A label of one calendar: a topic, a category, a word that records are found by. */
export class DbTags extends TopicTag {
  static readonly typeName = 'DbTags'
  attribute = '{}'
  userId = 0
  /** "num": the tag carries numbers. "theme": it is offered as a topic. */
  tagSupport: string[] = []
  calendarUuid = 0
  name = ''
  sort?: number
  hot = 1
  icon?: string

  override fromJson(json: JsonMap) {
    super.fromJson(json)
    this.calendarUuid = required(json, 'calendar_uuid', toInteger)
    this.userId = required(json, 'user_id', toInteger)
    this.name = required(json, 'name', toText)
    this.attribute = toText(json.attribute) ?? '{}'
    this.sort = toInteger(json.sort)
    this.icon = toText(json.icon)
    this.hot = toInteger(json.hot) ?? 1
    this.tagSupport = toList(json.tag_support, String)
    this.tagType = toList(json.tag_type, String)
  }

  override toJson(): JsonMap {
    return clearNullValue({
      ...super.toJson(),
      calendar_uuid: this.calendarUuid,
      user_id: this.userId,
      name: this.name,
      attribute: this.attribute,
      sort: this.sort,
      icon: this.icon,
      hot: this.hot,
      tag_type: this.tagType,
      tag_support: this.tagSupport,
    })
  }

  get attributeMixin() {
    return this.attribute
  }
  set attributeMixin(text) {
    this.attribute = text
  }

  get words() {
    return [...new Set([...(this.tagType ?? []), ...nameWords(this.name), ...this.getAttributeIndexData()])]
  }

  /** The key under which the tag's numbers are kept. */
  getUniqueId() {
    return this.getAttr(DbTagAttribute.uniqueId, toText) ?? this.name
  }

  isFixedTheme() {
    return this.hasType(DbTagType.fixedTheme)
  }

  isSystemType() {
    return this.hasType(DbTagType.systemType)
  }

  isUserTheme() {
    return this.hasType(DbTagType.userTheme)
  }

  isUserTag() {
    return this.hasType(DbTagType.userTags)
  }

  /** The tag carries numbers. */
  isTypeSupport() {
    return this.tagSupport.includes('num')
  }

  getEmoji() {
    return this.getAttr(DbTagAttribute.emoji, toText) || (this.isTypeSupport() ? '📊' : undefined)
  }

  setEmoji(emoji: string | undefined) {
    this.putAttr(DbTagAttribute.emoji, emoji)
  }

  getColor() {
    return getColor(this.getAttr(DbTagAttribute.color, toText))
  }

  setColor(color: Color | undefined) {
    this.putAttr(DbTagAttribute.color, color === undefined ? undefined : toHex(color))
  }

  getBackground() {
    return this.getAttr(DbTagAttribute.background, toText)
  }

  setBackground(address: string | undefined) {
    this.putAttr(DbTagAttribute.background, address)
  }

  /** A relation of the birthday photos that has a page there; others are only offered. */
  isDisplayed() {
    return this.getAttr(DbTagAttribute.display, toBoolean) ?? false
  }

  setDisplayed() {
    this.setAttr(DbTagAttribute.display, true)
  }

  private putAttr(key: DbTagAttribute, value: string | undefined) {
    if (value === undefined) this.removeAttr(key)
    else this.setAttr(key, value)
  }
}

export const dbTags = defineCollection({
  type: DbTags as RowType<DbTags>,
  columns: {
    ...syncedColumns,
    attribute: 'json',
    userId: 'int',
    tagSupport: 'list',
    calendarUuid: 'int',
    name: 'text',
    sort: 'int',
    hot: 'int',
    icon: 'text',
    tagType: 'list',
    words: 'list',
  },
  derived: ['words'],
  // The app's own pages have the same uuid in every calendar.
  unique: [['calendarUuid', 'uuid']],
  indexes: [['calendarUuid', 'name'], 'remoteId', 'isSync'],
})

/** What pages show, deleted ones included; it is filled before the first of them. */
export const tags = new Mirror(dbTags)
