import { toList } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { atTimeOfDay, getTimeOfDay } from '#app/base/time-of-day.ts'
import { dayOf, now, type Day, type WallTime } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { putChanged } from '#app/data/record/put-changed.ts'
import { modeOfEdited, type StorageMode } from '#app/data/record/storage-mode.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { joinValues } from '#app/store/merge.ts'
import { formRecordsOfDays } from './day-view.ts'

interface Choice {
  /** What the record of a first choice begins with. */
  given: {
    userId: number
    calendarUuid: number
    calendarId: number
    storageMode: StorageMode
    formName: string
    date: WallTime
  }
  /** An empty one takes the choice back. */
  chosen: unknown
  /** What its chooser saw before. */
  before: unknown
}

/**
 * A day has one choice: it is found, changed, made or deleted in one step. Two phones may have begun it apart. Then one
 * answer is written into both records, or the other one would come back. A new tick goes into the last one alone: whoever
 * has only one of them yet can take it back.
 */
const putChoice = defineProcedure('putChoice', (tx, { given, chosen, before }: Choice) => {
  const { calendarUuid, formName, date } = given
  const stored = tx.find(formRecordsOfDays({ uuid: calendarUuid }, dayOf(date), dayOf(date), [formName]).sort('updatedAt', 'uuid'))
  const kept = Array.isArray(chosen) ? chosen.filter((tick) => toList(before).includes(tick)) : chosen
  const records = stored.length ? stored : [DbMenstruation.of(given)]
  for (const record of records) {
    const ours = record === records.at(-1) ? chosen : kept
    const value = joinValues({ known: [before], ours, theirs: record.data[formName] ?? [] }) as string | string[]
    record.isDelete = !value.length
    if (!record.isDelete) record.mergeDataString({ [formName]: value })
    else if (!stored.length) return
    record.updateKeyLastTime(formName)
    record.storageMode = modeOfEdited(record, given.storageMode)
    putChanged(tx, record)
  }
})

export const saveChoice = (app: DbApps, calendar: DbAppsCalendar, day: Day, chosen: unknown, before: unknown) =>
  putChoice({
    given: {
      userId: getUserId(),
      calendarUuid: calendar.uuid,
      calendarId: calendar.remoteId ?? 0,
      storageMode: calendar.getStorageModel(),
      formName: app.formName,
      date: atTimeOfDay(day, getTimeOfDay(now())),
    },
    chosen,
    before,
  })
