/*
 * Turns the personas that the server sends into rows of a local collection, and rows back into the
 * server's JSON. Reading and writing use the same snake_case keys, so what `toJson` gives can go
 * through `fromJson` again. Only the id must be there; a missing text becomes empty, a missing
 * creation or update time becomes the present, and `deleted` may stay undefined.
 */
import { toBoolean, toInteger, toText, type JsonMap } from '#app/base/json.ts'
import { now, parseTime, type WallTime } from '#app/base/time.ts'
import { required } from '#app/data/user/required.ts'
import { defineCollection } from '#app/store/collection.ts'
import { Row } from '#app/store/row.ts'

/**
 * Stands in when the JSON has no opening line. The no-break space is written as an escape because
 * it would look like an ordinary space here.
 */
const greeting = 'Hi~\u{a0}o(*￣▽￣*)ブ'

/** Whom the assistant plays in a conversation. The server decides who there is. */
export class DbBotProfile extends Row {
  static readonly typeName = 'DbBotProfile'
  /** The server's number, which is the same on all devices. */
  id = 0
  deleted?: WallTime
  createdAt?: WallTime
  updatedAt?: WallTime
  name = ''
  characterId = ''
  customTemplateId = ''
  content = ''
  /**
   * Holds for a row made in code; `fromJson` sets false when the JSON says nothing usable.
   */
  isFixed = true
  roleType = ''
  traits = ''
  avatar = ''
  background = ''
  voice = ''
  /** The first message of a conversation that has no other. */
  openingLine = ''
  forceRequire = ''
  sampleMessages = ''
  detail = ''
  model = ''

  static fromJson(json: JsonMap): DbBotProfile {
    // The text fields are never undefined, so callers need no check for a missing one.
    const text = (key: string) => toText(json[key]) ?? ''
    return DbBotProfile.of({
      id: required(json, 'id', toInteger),
      deleted: parseTime(json.deleted),
      createdAt: parseTime(json.created_at) ?? now(),
      updatedAt: parseTime(json.updated_at) ?? now(),
      name: text('name'),
      characterId: text('character_id'),
      customTemplateId: text('custom_template_id'),
      content: text('content'),
      isFixed: toBoolean(json.is_fixed) ?? false,
      roleType: text('role_type'),
      traits: text('traits'),
      avatar: text('avatar'),
      background: text('background'),
      voice: text('voice'),
      openingLine: toText(json.opening_line) ?? greeting,
      forceRequire: text('force_require'),
      sampleMessages: text('sample_messages'),
      detail: text('detail'),
      model: text('model'),
    })
  }

  /**
   * Undefined times are written as null, which keeps their keys in the JSON.
   */
  toJson(): JsonMap {
    return {
      id: this.id,
      created_at: this.createdAt ?? null,
      updated_at: this.updatedAt ?? null,
      name: this.name,
      deleted: this.deleted ?? null,
      character_id: this.characterId,
      custom_template_id: this.customTemplateId,
      content: this.content,
      is_fixed: this.isFixed,
      role_type: this.roleType,
      traits: this.traits,
      avatar: this.avatar,
      background: this.background,
      voice: this.voice,
      opening_line: this.openingLine,
      force_require: this.forceRequire,
      sample_messages: this.sampleMessages,
      detail: this.detail,
      model: this.model,
    }
  }
}

/**
 * The server's id alone identifies a row. A new field needs a column here as well as its lines in
 * `fromJson` and `toJson`.
 */
export const dbBotProfiles = defineCollection({
  type: DbBotProfile,
  columns: {
    id: 'int',
    deleted: 'time',
    createdAt: 'time',
    updatedAt: 'time',
    name: 'text',
    characterId: 'text',
    customTemplateId: 'text',
    content: 'text',
    isFixed: 'bool',
    roleType: 'text',
    traits: 'text',
    avatar: 'text',
    background: 'text',
    voice: 'text',
    openingLine: 'text',
    forceRequire: 'text',
    sampleMessages: 'text',
    detail: 'text',
    model: 'text',
  },
  unique: ['id'],
})
