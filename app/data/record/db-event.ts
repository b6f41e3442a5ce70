/*
 * Defines a stored row for named events, and its collection, whose columns must match the fields.
 */
import { now } from '#app/base/time.ts'
import { defineCollection } from '#app/store/collection.ts'
import { Row } from '#app/store/row.ts'

export class DbEvent extends Row {
  static readonly typeName = 'DbEvent'
  name = ''
  payload = ''
  flag = false
  /**
   * Evaluated for each new instance, not once.
   */
  createdAt = now()
}

export const dbEvents = defineCollection({
  type: DbEvent,
  columns: { name: 'text', payload: 'text', flag: 'bool', createdAt: 'time' },
})
