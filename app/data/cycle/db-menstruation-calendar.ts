import { toBoolean, toInteger, type JsonMap } from '#app/base/json.ts'
import { parseTime, type WallTime } from '#app/base/time.ts'
import { SyncDbInterface, syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { required } from '#app/data/user/required.ts'
import { defineCollection } from '#app/store/collection.ts'
import { Mirror } from '#app/store/mirror.ts'
import type { RowType } from '#app/store/schema.ts'

/** A day on which a period started, ended, or both. Members who mark the same day apart make a row each. */
export class DbMenstruationCalendar extends SyncDbInterface {
  static readonly typeName = 'DbMenstruationCalendar'
  /** The user who made it. */
  userId = 0
  calendarUuid = 0
  date?: WallTime
  isStart = false
  isEnd = false

  override fromJson(json: JsonMap) {
    super.fromJson(json)
    this.userId = toInteger(json.user_id) ?? 0
    this.calendarUuid = required(json, 'calendar_uuid', toInteger)
    this.date = (json.event_date ?? undefined) && required(json, 'event_date', parseTime)
    this.isStart = required(json, 'is_start', toBoolean)
    this.isEnd = required(json, 'is_end', toBoolean)
  }

  override toJson(): JsonMap {
    return {
      ...super.toJson(),
      event_date: this.date?.slice(0, 19) ?? null,
      is_start: this.isStart,
      is_end: this.isEnd,
      calendar_uuid: this.calendarUuid,
      user_id: this.userId,
    }
  }
}

export const dbMenstruationCalendars = defineCollection({
  type: DbMenstruationCalendar as RowType<DbMenstruationCalendar>,
  columns: {
    ...syncedColumns,
    userId: 'int',
    calendarUuid: 'int',
    date: 'time',
    isStart: 'bool',
    isEnd: 'bool',
  },
  unique: ['uuid'],
  indexes: ['remoteId', 'isSync', ['calendarUuid', 'date']],
})

/** What pages show, deleted ones included; it is filled before the first of them. */
export const periodMarkers = new Mirror(dbMenstruationCalendars)
