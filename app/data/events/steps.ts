import { getUserId } from '#app/base/login.ts'
import { dbCalendarEvents, EventType, type DbCalendarEvent } from './db-calendar-event.ts'

/** The steps of a task that are still there, in their order. */
export async function getChildren({ calendarUuid, childUuids, children }: DbCalendarEvent): Promise<DbCalendarEvent[]> {
  if (!childUuids.length) return []
  const found = await dbCalendarEvents.where({ calendarUuid, isDelete: false }, ({ uuid }) => uuid.isIn(children)).find()
  return children.flatMap((uuid) => found.find((event) => event.uuid === uuid) ?? [])
}

/** Makes the event a step of the task; both are to be saved. */
export function addChildren(task: DbCalendarEvent, child: DbCalendarEvent) {
  const { formName, calendarId, calendarUuid } = task
  const userId = getUserId()
  Object.assign(child, { parentId: task.setUuid(), formName, calendarId, calendarUuid, eventType: [EventType.childTask], userId })
  task.childUuids = [...new Set([...task.childUuids, String(child.setUuid())])]
}

/** Deletes the step; both are to be saved. */
export function removeChildren(task: DbCalendarEvent, child: DbCalendarEvent) {
  task.childUuids = task.childUuids.filter((uuid) => uuid !== String(child.uuid))
  child.isDelete = true
}
