import type { EnumOf } from '#app/base/enums.ts'
import { staticFile } from '#app/base/environment.ts'
import { toBoolean, toInteger, toList, toText, writeJson, type JsonMap } from '#app/base/json.ts'
import { getLoginUserId } from '#app/base/login.ts'
import { now, parseTime, type WallTime } from '#app/base/time.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { SyncDbInterface, syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { defineCollection } from '#app/store/collection.ts'
import type { RowType } from '#app/store/schema.ts'
import { Mirror } from '#app/store/mirror.ts'
import { StoredCard, type MembershipCard } from './membership-card.ts'
import { required } from './required.ts'

/** The user's own attribute keys; "city" and "introduction" are among the general ones. */
export const DbUserAttribute = {
  isOfficial: 'isOfficial',
  officialTag: 'officialTag',
  dateOfBirth: 'dateOfBirth',
  /** 0 male, 1 female. */
  gender: 'gender',
  cover: 'cover',
} as const
export type DbUserAttribute = EnumOf<typeof DbUserAttribute>

const defaultAvatar = () => staticFile('avatar/avatar_00018.png')

export class DbUser extends AttributeMixin(SyncDbInterface) {
  static readonly typeName = 'DbUser'
  /** The account's number on the server, by which the app finds a user. */
  userId = 0
  avatar?: string
  userName?: string
  /** An alias, shown instead of the name. */
  remark?: string
  isLocal?: boolean
  passportId?: number
  deviceId?: number
  attribute = ''
  defaultBadgeTag?: string
  badgeTags: string[] = []
  userIntro?: string
  freeLevel = 1
  freePoints = 0
  experiencePoints = 0
  virtualCurrency = 0
  inviterId?: number
  membershipCardString?: string
  membershipCardUpdateTime?: WallTime
  private readonly card = new StoredCard()

  /** Stands for a sender whom nobody knows. */
  static anonymous() {
    return DbUser.of({ avatar: defaultAvatar(), userName: '匿名用户', isLocal: true, passportId: 0 })
  }

  static fromJsonArray(json: unknown): DbUser[] {
    return toList(json, (element) => DbUser.fromJson(element as JsonMap))
  }

  /** The server sends the number as "id", as "user_id" or as both. */
  override fromJson(json: JsonMap) {
    const id = json.id ?? json.user_id
    super.fromJson({ ...json, id })
    this.userId = toInteger(json.user_id) || required({ id }, 'id', toInteger)
    this.avatar = toText(json.avatar)
    this.userName = toText(json.user_name)
    this.isLocal = toBoolean(json.is_local)
    this.passportId = toInteger(json.pass_port_id)
    this.deviceId = toInteger(json.device_id)
    this.attribute = toText(json.attribute) ?? ''
    this.defaultBadgeTag = toText(json.default_badge_tag)
    this.badgeTags = toList(json.badge_tags, String)
    this.userIntro = toText(json.user_intro)
    this.freeLevel = toInteger(json.free_level) ?? 0
    this.freePoints = toInteger(json.free_points) ?? 0
    this.experiencePoints = toInteger(json.experience_points) ?? 0
    this.virtualCurrency = toInteger(json.virtual_currency) ?? 0
    this.inviterId = toInteger(json.inviter_id)
    this.membershipCardString = toText(json.membership_card)
  }

  override toJson(): JsonMap {
    return {
      ...super.toJson(),
      user_id: this.userId,
      avatar: this.avatar ?? null,
      device_id: this.deviceId ?? null,
      user_name: this.userName ?? null,
      is_local: this.isLocal ?? null,
      pass_port_id: this.passportId ?? null,
      attribute: this.attribute,
      default_badge_tag: this.defaultBadgeTag ?? null,
      user_intro: this.userIntro ?? null,
      free_level: this.freeLevel,
      free_points: this.freePoints,
      inviter_id: this.inviterId ?? null,
      badge_tags: this.badgeTags,
      experience_points: this.experiencePoints,
      virtual_currency: this.virtualCurrency,
    }
  }

  get attributeMixin() {
    return this.attribute
  }
  set attributeMixin(text) {
    this.attribute = text
  }

  /** What only this phone knows of a user stays when a version from the server replaces his row. */
  takeLocal({ remark, membershipCardString, membershipCardUpdateTime }: DbUser) {
    Object.assign(this, { remark, membershipCardUpdateTime })
    this.membershipCardString ??= membershipCardString
  }

  getUserName() {
    return this.remark || this.userName || '匿名用户'
  }

  /** What stands beside the name of an account of the makers. */
  get officialTag() {
    const isOfficial = toInteger(this.getAttr(DbUserAttribute.isOfficial)) === 1
    return isOfficial ? (toText(this.getAttr(DbUserAttribute.officialTag)) ?? '官方') : undefined
  }

  /** The address of the picture for small avatars. */
  getAvator() {
    return this.avatar || defaultAvatar()
  }

  /** The file reference or the app's own picture, for everything larger. */
  getAvatarProvider() {
    return this.avatar || 'assets/duskleaf/vip_yeye.png'
  }

  getMembershipCard(): MembershipCard {
    return this.card.of(this.membershipCardString)
  }

  /** The server made the card: nothing goes back to it. */
  updateMembershipCardUpdateTime(card: MembershipCard) {
    this.membershipCardString = writeJson(card.toJson())
    this.membershipCardUpdateTime = now()
    return this.save({ isSync: false })
  }

  getDateOfBirth(): WallTime | undefined {
    return parseTime(this.getAttr(DbUserAttribute.dateOfBirth))
  }

  setDateOfBirth(date: WallTime) {
    this.setAttr(DbUserAttribute.dateOfBirth, date.slice(0, 19))
  }
}

export const dbUsers = defineCollection({
  type: DbUser as RowType<DbUser>,
  columns: {
    ...syncedColumns,
    userId: 'int',
    avatar: 'text',
    userName: 'text',
    remark: 'text',
    isLocal: 'bool',
    passportId: 'int',
    deviceId: 'int',
    attribute: 'json',
    defaultBadgeTag: 'text',
    badgeTags: 'list',
    userIntro: 'text',
    freeLevel: 'int',
    freePoints: 'int',
    experiencePoints: 'int',
    virtualCurrency: 'int',
    inviterId: 'int',
    membershipCardString: 'text',
    membershipCardUpdateTime: 'time',
  },
  unique: ['userId'],
  indexes: ['remoteId'],
})

/** What pages show; it is filled before the first of them. */
export const users = new Mirror(dbUsers)

const userById = users.by(({ userId }) => [userId])

export const getUser = (userId: number) => userById(userId)

/** The logged-in user's one object. */
export const getLoginUser = () => userById(getLoginUserId() ?? -1)
