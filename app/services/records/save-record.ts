import { eventBus } from '#app/base/events.ts'
import { getUserId } from '#app/base/login.ts'
import { now } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { AddBigEventRecordLog } from '#app/data/app-events/record-events.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { SaveOptions } from '#app/store/row.ts'
import { fileUnderThemes } from './file-under-themes.ts'

/** A record of this type in this calendar; it isn't stored yet. */
export const newMenstruation = (app: DbApps, calendar: DbAppsCalendar) =>
  fill(new DbMenstruation(), app, calendar)

function fill(record: DbMenstruation, app: DbApps, calendar: DbAppsCalendar) {
  record.date ??= now()
  record.calendarUuid ||= calendar.uuid
  record.calendarId ||= calendar.remoteId ?? 0
  record.userId ||= getUserId()
  record.formName = app.formName
  return record
}

/** Stores a text with photos or voice: its tags become themes, search words and keywords. */
export async function save(app: DbApps, calendar: DbAppsCalendar, record: DbMenstruation, options?: SaveOptions) {
  fill(record, app, calendar)
  const tags = record.voiceRecordContext.getTags()
  await fileUnderThemes(record, calendar)
  record.indexWords = [...new Set(tags)]
  record.addKeywords(tags)
  record.initWordCount()
  record.updateContext()
  const localId = await record.save(options)
  eventBus.fire(new AddBigEventRecordLog(record))
  return localId
}

/** The entry form of a record type, as far as its record is concerned. */
interface RecordForm {
  /** Shows the user what is missing. */
  saveListValue(): boolean
  getValue(): unknown
  getSearchWord(): string[]
}

/** Stores what the user entered into the form; false when something is missing. */
export async function saveRecordFormAndEmpty(
  form: RecordForm,
  app: DbApps,
  calendar: DbAppsCalendar,
  record: DbMenstruation,
) {
  fill(record, app, calendar)
  if (!form.saveListValue()) return false
  record.mergeDataString(form.getValue() as object as Record<string, unknown>)
  const context = record.getFormContext(app)
  const marks = context.isTimerActive() ? ['timer_active'] : []
  record.indexWords = [...new Set([...form.getSearchWord(), ...marks, ...context.getSearchWord()])]
  await record.save()
  return true
}
