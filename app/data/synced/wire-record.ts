import { toInteger, writeJson, type JsonMap } from '#app/base/json.ts'
import { SyncDbInterface, syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { readExactly } from '#app/store/json-text.ts'
import type { ColumnsOf } from '#app/store/schema.ts'

/** A record that this phone carries whole although no page shows it: every field goes back as it came. */
export abstract class WireRecord extends SyncDbInterface {
  userId = 0
  calendarUuid = 0
  /** The JSON under which the record arrived. */
  wire = '{}'

  override fromJson(json: JsonMap) {
    super.fromJson(json)
    this.userId = toInteger(json.user_id) ?? 0
    this.calendarUuid = toInteger(json.calendar_uuid) ?? 0
    this.wire = writeJson(json)
  }

  override toJson(): JsonMap {
    return { ...readExactly(this.wire), ...super.toJson() }
  }
}

export const wireColumns = {
  ...syncedColumns,
  userId: 'int',
  calendarUuid: 'int',
  wire: 'json',
} as const satisfies ColumnsOf<WireRecord>
