import { getUserId } from '#app/base/login.ts'
import { toInteger, type JsonMap } from '#app/base/json.ts'
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { registerType } from '#app/base/types.ts'
import { releaseEntries } from '#app/data/record/private-entries.ts'

/** Lets all that the user has written in private in a calendar go to the cloud. */
export class SyncData extends BaseThreadStaticMethod {
  static override readonly typeName = 'SyncData'
  override isInitDatabase = true
  /** The calendar's. */
  uuid: number

  constructor(uuid = 0) {
    super()
    this.uuid = uuid
  }

  override toJson(): JsonMap {
    return { ...super.toJson(), uuid: this.uuid }
  }

  override read(json: JsonMap) {
    super.read(json)
    this.uuid = toInteger(json.uuid) ?? 0
  }

  override async run() {
    while (await releaseEntries({ calendarUuid: this.uuid, userId: getUserId() }));
    return 0
  }
}
registerType(SyncData)
