import type { EnumOf } from '#app/base/enums.ts'
import { now, type WallTime } from '#app/base/time.ts'
import { defineCollection } from '#app/store/collection.ts'
import { Row } from '#app/store/row.ts'
import type { RowType } from '#app/store/schema.ts'

export const NotificationChannels = {
  task: 'task',
  countdownDay: 'countdownDay',
  birthday: 'birthday',
  memorialDay: 'memorialDay',
} as const
export type NotificationChannels = EnumOf<typeof NotificationChannels>

/** One notification that this phone has promised; it has the row's local id. */
export class DbSchedule extends Row {
  static readonly typeName = 'DbSchedule'
  /** The local id of the event that it reminds of. */
  typeId = 0
  reminder: WallTime = now()
  title = ''
  channel: NotificationChannels = NotificationChannels.task
  /** Comes again every day until it has been seen. */
  isRepeat = false
}

export const dbSchedules = defineCollection({
  type: DbSchedule as RowType<DbSchedule>,
  columns: { typeId: 'int', reminder: 'time', title: 'text', channel: 'text', isRepeat: 'bool' },
  indexes: ['typeId', 'reminder'],
})
