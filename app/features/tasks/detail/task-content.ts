import type { JsonMap } from '#app/base/json.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'

/** What people decide about a task. The server fills in the rest. */
const decisions = [
  'title',
  'remark',
  'status',
  'is_major',
  'my_to_day',
  'event_time',
  'dead_time',
  'repeat_unit',
  'tags',
  'children',
  'assigned_string',
  'is_delete',
]

/** To compare one version with another, as they travel. */
export function contentOf(task: DbCalendarEvent): JsonMap {
  const json = task.toJson()
  return { ...Object.fromEntries(decisions.map((key) => [key, json[key]])), attribute: { ...task.attrMap } }
}
