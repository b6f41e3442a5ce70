import { toEnum, type EnumOf } from '#app/base/enums.ts'
import { real, toBoolean, toInteger, toMap, toReal, toText, type JsonMap } from '#app/base/json.ts'
import { getLoginUserId } from '#app/base/login.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { StorageMode } from '#app/data/record/storage-mode.ts'
import { SyncDbInterface, syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { getLoginUser, getUser } from '#app/data/user/db-user.ts'
import { Mirror } from '#app/store/mirror.ts'
import { required } from '#app/data/user/required.ts'
import { defineCollection } from '#app/store/collection.ts'
import type { SaveOptions } from '#app/store/row.ts'
import type { RowType } from '#app/store/schema.ts'
import { AppsCalendarBabyCard } from './baby-card.ts'
import { AppsCalendarMomState } from './mom-state.ts'

/** Whom the calendar is shared with. */
export const DbAppsCalendarStyle = {
  privateCalendar: 'privateCalendar',
  parentsCalendar: 'parentsCalendar',
  spouseCalendar: 'spouseCalendar',
  childrenCalendar: 'childrenCalendar',
  sweetheartCalendar: 'sweetheartCalendar',
  otherCalendar: 'otherCalendar',
} as const
export type DbAppsCalendarStyle = EnumOf<typeof DbAppsCalendarStyle>

/** Code points of the icon font. */
const styleIcons: Record<DbAppsCalendarStyle, string> = {
  privateCalendar: '985218',
  parentsCalendar: '62465',
  spouseCalendar: '985247',
  childrenCalendar: '61107',
  sweetheartCalendar: '62466',
  otherCalendar: '985218',
}

export const DbAppsCalendarAttribute = {
  aiEcho: 'aiEcho',
  aiCategory: 'aiCategory',
  storageMode: 'StorageMode',
  homeDisplay: 'homeDisplay',
  /** The tools with which its records are kept, in their order. */
  tools: 'home_menstruation_display',
} as const
export type DbAppsCalendarAttribute = EnumOf<typeof DbAppsCalendarAttribute>

/** What every record, event, tag, file and membership belongs to. */
export class DbAppsCalendar extends AttributeMixin(SyncDbInterface) {
  static readonly typeName = 'DbAppsCalendar'
  attribute = ''
  roleName?: string
  style: DbAppsCalendarStyle = DbAppsCalendarStyle.privateCalendar
  cover?: string
  avatar?: string
  isShared?: boolean
  sharedCount?: number
  /** False marks the user's own private calendar. */
  isCanDelete?: boolean
  inviteCode?: string
  /** The owner's account number. */
  userId?: number

  override fromJson(json: JsonMap) {
    required(json, 'uuid', toInteger)
    super.fromJson(json)
    this.roleName = toText(json.role_name)
    this.avatar = toText(json.avatar)
    this.isShared = toBoolean(json.is_shared)
    this.sharedCount = toInteger(json.shared_count)
    this.isCanDelete = toBoolean(json.is_can_delete)
    this.userId = toInteger(json.user_id)
    this.inviteCode = toText(json.invite_code)
    this.style = toEnum(json.style, DbAppsCalendarStyle) ?? DbAppsCalendarStyle.privateCalendar
    this.cover = toText(json.cover)
    this.attribute = toText(json.attribute) ?? '{}'
  }

  override toJson(): JsonMap {
    return {
      ...super.toJson(),
      role_name: this.roleName ?? null,
      avatar: this.avatar ?? null,
      is_shared: this.isShared ?? null,
      shared_count: this.sharedCount ?? null,
      is_can_delete: this.isCanDelete ?? null,
      user_id: this.userId ?? null,
      invite_code: this.inviteCode ?? null,
      style: this.style,
      cover: this.cover ?? null,
      attribute: this.attribute,
    }
  }

  get attributeMixin() {
    return this.attribute
  }
  set attributeMixin(text) {
    this.attribute = text
  }

  getStyleIcon() {
    return styleIcons[this.style]
  }

  /** The mode that new records of this calendar take. */
  getStorageModel(): StorageMode {
    return toEnum(this.getAttr(DbAppsCalendarAttribute.storageMode), StorageMode) ?? StorageMode.cloud
  }

  setStorageModel(mode: StorageMode) {
    this.setAttr(DbAppsCalendarAttribute.storageMode, mode)
  }

  /** The assistant writes a reflection on each record. */
  isAiEcho() {
    return this.getAttr(DbAppsCalendarAttribute.aiEcho, toBoolean) ?? true
  }

  setAiEchoEnabled(isEnabled: boolean) {
    this.setAttr(DbAppsCalendarAttribute.aiEcho, isEnabled)
  }

  /** The assistant tags each record and files it under themes. */
  isAiCategory() {
    return this.getAttr(DbAppsCalendarAttribute.aiCategory, toBoolean) ?? true
  }

  /** Who wants nothing sorted wants no reflections either; these come back by their own switch. */
  setAiCategoryEnabled(isEnabled: boolean) {
    this.setAttr(DbAppsCalendarAttribute.aiCategory, isEnabled)
    if (!isEnabled) this.setAiEchoEnabled(false)
  }

  getMomState() {
    return this.findAttr(AppsCalendarMomState) ?? new AppsCalendarMomState()
  }

  updateMomState(state: AppsCalendarMomState) {
    this.setAttrObj(state)
  }

  getBabyCard() {
    return this.findAttr(AppsCalendarBabyCard) ?? new AppsCalendarBabyCard()
  }

  updateBabyCard(card: AppsCalendarBabyCard) {
    this.setAttrObj(card)
  }

  /** Writes these fields alone: others may be changing the rest of the card. */
  changeBabyCard(changes: Partial<AppsCalendarBabyCard>) {
    const { typeName } = AppsCalendarBabyCard
    const written = Object.entries(AppsCalendarBabyCard.of(changes).toJson()).filter(([, value]) => value !== null)
    this.setAttr(typeName, { ...toMap(this.attrMap[typeName]), ...Object.fromEntries(written) })
  }

  getCalendarName() {
    const isChild = this.style === DbAppsCalendarStyle.childrenCalendar
    return (isChild ? this.getBabyCard().babyName : this.roleName) ?? ''
  }

  /** What the others call it: "我的日历" would be their own. */
  get nameForOthers() {
    const owner = this.style === DbAppsCalendarStyle.privateCalendar && getUser(this.userId ?? 0)
    return owner ? `${owner.getUserName()}的日历` : (this.roleName ?? '')
  }

  /** A file reference, an icon text or one of the app's own pictures. A private calendar has its owner's face. */
  getIconUrl() {
    const isPrivate = this.style === DbAppsCalendarStyle.privateCalendar && getLoginUserId() !== undefined
    if (!isPrivate) return this.avatar ?? 'assets/svg/baby.svg'
    const owner = this.userId === undefined ? getLoginUser() : getUser(this.userId)
    return owner?.avatar ?? ''
  }

  getTargetKey(key: unknown) {
    return `target-${key}`
  }

  getTargetValue(key: unknown) {
    return this.getAttr(this.getTargetKey(key), toReal)
  }

  setTargetValue(key: unknown, value: number) {
    this.setAttr(this.getTargetKey(key), real(value))
  }

  removeTargetValue(key: unknown) {
    this.removeAttr(this.getTargetKey(key))
  }
}

export const dbAppsCalendars = defineCollection({
  type: DbAppsCalendar as RowType<DbAppsCalendar>,
  columns: {
    ...syncedColumns,
    attribute: 'json',
    roleName: 'text',
    style: 'text',
    cover: 'text',
    avatar: 'text',
    isShared: 'bool',
    sharedCount: 'int',
    isCanDelete: 'bool',
    inviteCode: 'text',
    userId: 'int',
  },
  unique: ['uuid'],
  indexes: ['remoteId', 'isSync'],
})

/** What pages show, deleted ones included; it is filled before the first of them. */
export const calendars = new Mirror(dbAppsCalendars)

const calendarByUuid = calendars.by(({ uuid }) => [uuid])

export const getCalendar = (uuid: number) => calendarByUuid(uuid)

export const dbSaveAppCalendar = (calendar: DbAppsCalendar, options?: SaveOptions) => calendar.save(options)
