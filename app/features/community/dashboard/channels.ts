import { toModels, toText, type JsonMap } from '#app/base/json.ts'
import { integerOf } from '#app/data/record/sync-db-interface.ts'

/** A channel of the dashboard, which may be divided further. */
export class UserChannel {
  id?: number
  name?: string
  /** Addresses of its pictures. */
  banner?: string
  icon?: string
  describe?: string
  tag?: string

  static fromJson(json: JsonMap) {
    return Object.assign(new UserChannel(), {
      id: integerOf(json, 'id'),
      name: toText(json.name),
      banner: toText(json.banner),
      icon: toText(json.icon),
      describe: toText(json.describe),
      tag: toText(json.tag),
    })
  }
}

/** Something else that the dashboard leads to. */
export class SystemChannel {
  /** "webview" for a web page. */
  type?: string
  url?: string
  icon?: string

  static fromJson(json: JsonMap) {
    return Object.assign(new SystemChannel(), {
      type: toText(json.type),
      url: toText(json.url),
      icon: toText(json.icon),
    })
  }
}

export class Channels {
  userChannel: UserChannel[] = []
  systemChannel: SystemChannel[] = []

  static fromJson(json: JsonMap) {
    return Object.assign(new Channels(), {
      userChannel: toModels(json.user_channel, UserChannel.fromJson),
      systemChannel: toModels(json.system_channel, SystemChannel.fromJson),
    })
  }
}

export class SubChannel {
  id?: number
  title?: string
  subTitle?: string
  /** A code point of the icon font. */
  icon?: number
  /** Stands alone; others head a group of their children. */
  isTop = false
  child: SubChannel[] = []

  static fromJson(json: JsonMap): SubChannel {
    return Object.assign(new SubChannel(), {
      id: integerOf(json, 'id'),
      title: toText(json.title),
      subTitle: toText(json.sub_title),
      icon: integerOf(json, 'icon'),
      isTop: (integerOf(json, 'is_top') ?? 0) > 0,
      child: toModels(json.child, SubChannel.fromJson),
    })
  }
}
