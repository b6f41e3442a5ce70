import { isJsonMap, toBoolean, toMap, toModels, toText, type JsonMap } from '#app/base/json.ts'
import { find, registerType, type NamedType } from '#app/base/types.ts'
import { DbUser } from '#app/data/user/db-user.ts'

/** What the server answers where rows are asked for or made. */
export class RespListModel {
  static readonly typeName = 'RespListModel'
  jsonData: JsonMap = {}
  /** The authors of the rows. */
  users: DbUser[] = []
  hasMore = false
  lastTime?: string

  static fromJson(json: JsonMap) {
    const hasMore = toBoolean(json.has_more)
    if (hasMore === undefined) throw new TypeError('A page must say whether there are more')
    const users = DbUser.fromJsonArray(json.users)
    return Object.assign(new RespListModel(), { jsonData: json, users, hasMore, lastTime: toText(json.last_time) })
  }

  toJson(): JsonMap {
    return { has_more: this.hasMore, jsonData: this.jsonData, last_time: this.lastTime ?? null }
  }

  getData<T extends object>(type: NamedType<T>): T[] {
    return toModels(this.jsonData.data, (json) => type.fromJson!(json))
  }

  /** One named object, as the answer to something new holds it. */
  find<T extends object>(type: NamedType<T>, key: string): T | undefined {
    const whole = isJsonMap(this.jsonData.jsonData) ? this.jsonData.jsonData : this.jsonData
    const data = toMap(whole.data)
    return data && find({ ...data, [key]: toMap(data[key]) }, type, { key })
  }
}

registerType(RespListModel)
