import { dbCalendarEvents, EventType, type DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { dbCalendarEventSave } from '#app/data/events/save-event.ts'

/** The memos of a calendar, the one changed last first. */
export const listForNotes = ({ uuid: calendarUuid }: { uuid: number }) =>
  dbCalendarEvents
    .where({ calendarUuid, isDelete: false }, ({ eventType }) => eventType.has(EventType.notes))
    .sort('-updatedAt', '-createdAt')
    .find()

export function markMajor(task: DbCalendarEvent) {
  task.isMajor = !task.isMajor
  return dbCalendarEventSave(task)
}

/** Done, or open again. */
export function markComplated(task: DbCalendarEvent) {
  task.status = task.status ? 0 : 1
  return dbCalendarEventSave(task)
}
