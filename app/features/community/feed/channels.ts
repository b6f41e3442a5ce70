/*
 * Describes the channels of the community and the exchange that fetches them. A request carries
 * the version of the list that the phone has, and the answer brings a version with its channels.
 * Since the answer is also kept on the phone, its classes can write themselves as JSON as well as
 * read it.
 */
import { toList, toModels, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { integerOf } from '#app/data/record/sync-db-interface.ts'
import { required } from '#app/data/user/required.ts'

/** A channel of the community. */
export class PostChannel extends AttributeMixin(Object) {
  id = 0
  userId = 0
  /** The `service` of its feed. */
  identify?: string
  name?: string
  tag: string[] = []
  attribute = ''

  static fromJson(json: JsonMap) {
    return Object.assign(new PostChannel(), {
      id: required(json, 'id', () => integerOf(json, 'id')),
      userId: required(json, 'user_id', () => integerOf(json, 'user_id')),
      identify: toText(json.identify),
      name: toText(json.name),
      tag: toList(json.tag, String),
      attribute: toText(json.attribute) ?? '',
    })
  }

  /**
   * Writes the keys that `fromJson` reads, so a kept channel can be read back. A missing
   * `identify` or `name` is written as null instead of being left out.
   */
  toJson(): JsonMap {
    return {
      id: this.id,
      user_id: this.userId,
      identify: this.identify ?? null,
      name: this.name ?? null,
      tag: this.tag,
      attribute: this.attribute,
    }
  }

  /**
   * Another name for `attribute`, with no text of its own: a change through either shows in both.
   */
  get attributeMixin() {
    return this.attribute
  }
  set attributeMixin(text) {
    this.attribute = text
  }
}

/** Asks for the channels if the list is another than the one with this version. */
export class ReqChannels {
  static readonly typeName = 'ReqChannels'
  readonly version: string

  /**
   * With nothing kept yet the caller passes undefined, which the default turns into a string.
   */
  constructor(version = '') {
    this.version = version
  }
}

/** The answer, which the phone keeps. */
export class RespChannels {
  static readonly typeName = 'RespChannels'
  version = ''
  channels: PostChannel[] = []

  static fromJson({ version, channels }: JsonMap) {
    return Object.assign(new RespChannels(), {
      version: toText(version) ?? '',
      channels: toModels(channels, PostChannel.fromJson),
    })
  }

  /**
   * The version must be kept together with its channels, because the next request names it as the
   * one the phone has.
   */
  toJson(): JsonMap {
    return { version: this.version, channels: this.channels.map((channel) => channel.toJson()) }
  }
}

for (const type of [ReqChannels, RespChannels]) registerType(type)
