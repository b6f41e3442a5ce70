import type { EnumOf } from '#app/base/enums.ts'
import { toBoolean, toInteger, toText, type JsonMap } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { AttributeMixin } from '#app/data/record/attribute-mixin.ts'
import { SyncDbInterface, syncedColumns } from '#app/data/record/sync-db-interface.ts'
import { Mirror } from '#app/store/mirror.ts'
import { defineCollection } from '#app/store/collection.ts'
import { saveAll, type SaveOptions } from '#app/store/row.ts'
import type { RowType } from '#app/store/schema.ts'
import { getCalendar, type DbAppsCalendar } from './db-apps-calendar.ts'

export const DbCalendarUserIndexAttr = { relationship: 'relationship', remarkName: 'remarkName' } as const
export type DbCalendarUserIndexAttr = EnumOf<typeof DbCalendarUserIndexAttr>

/** One user's place in one calendar. */
export class DbCalendarUserIndex extends AttributeMixin(SyncDbInterface) {
  static readonly typeName = 'DbCalendarUserIndex'
  userId?: number
  calendarUuid?: number
  isShared?: boolean
  /** The member's own settings, as the text of a JSON object. */
  settingds?: string

  override fromJson(json: JsonMap) {
    super.fromJson(json)
    this.userId = toInteger(json.user_id)
    this.isShared = toBoolean(json.is_shared)
    this.calendarUuid = toInteger(json.calendar_uuid)
    this.settingds = toText(json.settingds)
  }

  override toJson(): JsonMap {
    return {
      ...super.toJson(),
      user_id: this.userId ?? null,
      is_shared: this.isShared ?? null,
      calendar_uuid: this.calendarUuid ?? null,
      settingds: this.settingds ?? null,
    }
  }

  get attributeMixin() {
    return this.settingds ?? '{}'
  }
  set attributeMixin(text) {
    this.settingds = text
  }

  /** Only members of stored calendars are asked for theirs. */
  get calendar(): DbAppsCalendar {
    const calendar = getCalendar(this.calendarUuid ?? 0)
    if (!calendar) throw new Error(`The calendar ${this.calendarUuid} is not on this phone`)
    return calendar
  }

  /** The name under which this member sees the calendar. */
  getRoleName() {
    const { calendar } = this
    if (calendar.userId === getUserId()) return calendar.getCalendarName()
    return this.getAttr(DbCalendarUserIndexAttr.remarkName, toText) ?? calendar.nameForOthers
  }

  getRelationship() {
    return this.getAttr(DbCalendarUserIndexAttr.relationship, toText) ?? ''
  }

  setRelationship(relationship: string) {
    this.setAttr(DbCalendarUserIndexAttr.relationship, relationship)
  }
}

export const dbCalendarUserIndexs = defineCollection({
  type: DbCalendarUserIndex as RowType<DbCalendarUserIndex>,
  columns: {
    ...syncedColumns,
    userId: 'int',
    calendarUuid: 'int',
    isShared: 'bool',
    settingds: 'json',
  },
  unique: ['uuid'],
  indexes: ['calendarUuid', 'remoteId', 'isSync'],
})

/** What pages show; it is filled before the first of them. */
export const members = new Mirror(dbCalendarUserIndexs)

/** Stores a calendar made on this phone together with its owner's place in it, which it answers. */
export async function dbCreateAppCalendar(calendar: DbAppsCalendar, options?: SaveOptions): Promise<DbCalendarUserIndex> {
  calendar.userId = getUserId()
  const member = DbCalendarUserIndex.of({ calendarUuid: calendar.setUuid(), userId: calendar.userId })
  await saveAll([calendar, member], options)
  return member
}
