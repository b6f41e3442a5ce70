/*
 * Models one visitor's record of a homepage and builds the request that lists such records.
 * VisitorInfo reads snake_case JSON into its fields and writes it back under the same keys. Its
 * type is registered as soon as the module loads.
 */
import { BaseModel } from '#app/base/base-model.ts'
import { toInteger, type JsonMap } from '#app/base/json.ts'
import { now, parseTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import type { DbUser } from '#app/data/user/db-user.ts'
import { required } from '#app/data/user/required.ts'
import { ReqList } from '#app/kit/lists/paged/req-list.ts'

/** Somebody who has looked at a homepage. */
export class VisitorInfo extends BaseModel {
  static readonly typeName = 'VisitorInfo'
  visitCount = 0
  createdAt = now()
  visitorId = 0
  /** The last time. */
  updatedAt = now()

  override toJson(): JsonMap {
    return {
      ...super.toJson(),
      visit_count: this.visitCount,
      created_at: this.createdAt,
      updated_at: this.updatedAt,
      visitor_id: this.visitorId,
    }
  }

  override read(json: JsonMap) {
    super.read(json)
    this.visitCount = required(json, 'visit_count', toInteger)
    this.visitorId = required(json, 'visitor_id', toInteger)
    // Where parseTime gives nothing, the field keeps what it had, which on a new object is the
    // moment it was made.
    this.createdAt = parseTime(json.created_at) ?? this.createdAt
    this.updatedAt = parseTime(json.updated_at) ?? this.updatedAt
  }
}
registerType(VisitorInfo)

/** Who came last stands first. */
export const visitorsOf = ({ remoteId }: DbUser) =>
  new ReqList<VisitorInfo>(VisitorInfo, { service: 'homepage_visitor', channelId: remoteId })
