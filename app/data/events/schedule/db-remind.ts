/*
 * Holds the fields of one reminder and converts them from and to JSON. Reading starts with a fresh
 * object, so whatever isn't read keeps its default. Loading the module also registers the class as
 * a type.
 */
import { toBoolean, toInteger, toText, type JsonMap } from '#app/base/json.ts'
import { now, parseTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'

/** A reminder as the server may describe it one day; so far none travels. */
export class DbRemind {
  static readonly typeName = 'DbRemind'
  id: number | null = null
  calendarEventId: number | null = null
  title = ''
  description = ''
  /**
   * Evaluated for each new object, so the default is the moment of its creation and not that of
   * loading the module.
   */
  reminderTime = now()
  type: 'once' | 'recurring' = 'once'
  channel = 'task'
  notificationIds: number[] = []
  source = 'calendar'
  sourceId = 0
  orderInGroup = 0
  totalInGroup = 1
  reminderConfig = '{}'
  status = 'pending'
  lastTriggeredAt = null
  nextTriggerTime = now()
  failureCount = 0
  retryConfig = '{}'
  priority = 0
  tags: string[] = []
  metadata = '{}'
  isDone = false
  isDeleted = false
  createdAt = now()
  updatedAt = now()
  actionHistory = '[]'

  static fromJson(json: JsonMap) {
    const remind = new DbRemind()
    // A time that is missing or can't be read falls back to the one the new object already has.
    return Object.assign(remind, {
      id: toInteger(json.id) ?? null,
      title: toText(json.title) ?? '',
      description: toText(json.description) ?? '',
      type: json.type === 'recurring' ? 'recurring' : 'once',
      nextTriggerTime: parseTime(json.nextTriggerTime) ?? remind.nextTriggerTime,
      metadata: toText(json.metadata) ?? '{}',
      isDone: toBoolean(json.isDone) ?? false,
      isDeleted: toBoolean(json.isDeleted) ?? false,
      createdAt: parseTime(json.createdAt) ?? remind.createdAt,
      updatedAt: parseTime(json.updatedAt) ?? remind.updatedAt,
      actionHistory: toText(json.actionHistory) ?? '[]',
    })
  }

  toJson(): JsonMap {
    // Takes the object's own fields under their own names; the static typeName isn't among them.
    return Object.fromEntries(Object.entries(this))
  }
}

registerType(DbRemind)
