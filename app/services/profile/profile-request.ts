import type { JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import type { DbUser } from '#app/data/user/db-user.ts'

/** Tells the server what the user has told the assistant. */
export class ReqGuidChangeUserProfile {
  static readonly typeName = 'ReqGuidChangeUserProfile'
  readonly user: DbUser

  constructor(user: DbUser) {
    this.user = user
  }

  toJson(): JsonMap {
    return { user_name: this.user.userName ?? '', attribute: this.user.attribute }
  }
}
registerType(ReqGuidChangeUserProfile)
