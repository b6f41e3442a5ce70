import { getUserId } from '#app/base/login.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { SaveOptions } from '#app/store/row.ts'
import type { DbTags } from './db-tags.ts'

/** Files the tag in the calendar, if it has none, and stores it. */
export const dbTagsSave = (tag: DbTags, calendar: DbAppsCalendar, options?: SaveOptions) =>
  fileTag(tag, calendar).save(options)

/** For tags that are stored together. */
function fileTag(tag: DbTags, calendar: DbAppsCalendar) {
  tag.calendarId ||= calendar.remoteId ?? 0
  tag.calendarUuid ||= calendar.uuid
  tag.userId ||= getUserId()
  return tag
}
