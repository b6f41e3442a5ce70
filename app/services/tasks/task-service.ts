import { dbCalendarEvents, EventType } from '#app/data/events/db-calendar-event.ts'

/** The memos of a calendar, the one changed last first. */
export const listForNotes = ({ uuid: calendarUuid }: { uuid: number }) =>
  dbCalendarEvents
    .where({ calendarUuid, isDelete: false }, ({ eventType }) => eventType.has(EventType.notes))
    .sort('-updatedAt', '-createdAt')
