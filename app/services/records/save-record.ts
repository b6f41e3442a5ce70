import { eventBus } from '#app/base/events.ts'
import type { JsonMap } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { atTimeOfDay, getTimeOfDay, toTimeOfDay } from '#app/base/time-of-day.ts'
import { add, isToday, now, type Day } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { AddBigEventRecordLog } from '#app/data/app-events/record-events.ts'
import type { PromptsForm } from '#app/data/forms/prompts-form.ts'
import { timerMark } from '#app/data/menstruation/attributes.ts'
import type { DbMenstruationContextBase } from '#app/data/menstruation/context-base.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { SaveOptions } from '#app/store/row.ts'
import { formRecords } from './day-view.ts'
import { fileUnderThemes } from './file-under-themes.ts'

/** A record of this type in this calendar; it isn't stored yet. */
export const newMenstruation = (app: Pick<DbApps, 'formName'>, calendar: DbAppsCalendar) =>
  fill(new DbMenstruation(), app, calendar)

function fill(record: DbMenstruation, app: Pick<DbApps, 'formName'>, calendar: DbAppsCalendar) {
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

/** Writes what was entered into the record of an entry, which isn't stored by that. */
export function writeRecordForm(form: PromptsForm, app: DbApps, calendar: DbAppsCalendar, record: DbMenstruation, day: Day) {
  fill(record, app, calendar)
  // Somebody may have deleted it while it was edited.
  record.isDelete = false
  record.mergeDataString(form.getValue() as JsonMap)
  record.updateKeyLastTime(app.formName)
  const context = record.getFormContext(app)
  record.date = dateOf(record, context, day)
  const marks = context.isTimerActive() ? [timerMark] : []
  record.indexWords = [...new Set([...form.getSearchWord(), ...marks, ...context.getSearchWord()])]
}

/** A timer's entry belongs to the day on which it began, whenever it ends. In the morning "21:00" was last night. */
function dateOf(record: DbMenstruation, context: DbMenstruationContextBase, day: Day) {
  const time = record.getValueFor('time')
  if (record.localId && !time) return record.date
  const begun = context.isTimerActive() ? add(now(), { milliseconds: -Math.trunc(context.getActiveDuration()) }) : day
  const date = atTimeOfDay(record.localId ? record.date! : begun, time ? toTimeOfDay(time)! : getTimeOfDay(now()))
  return isToday(date) && date > add(now(), { hours: 6 }) ? add(date, { days: -1 }) : date
}

/** The entries whose timers still run, whoever started them, the latest first. */
export const runningEntries = (calendar: { uuid: number }, formNames: string[]) =>
  formRecords(calendar, formNames)
    .where(({ indexWords }) => indexWords.has(timerMark))
    .sort('-date')
