import { getUserId } from '#app/base/login.ts'
import { atTimeOfDay, getTimeOfDay } from '#app/base/time-of-day.ts'
import { dayOf, now, type Day, type WallTime } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { putChanged } from '#app/data/record/put-changed.ts'
import { modeOfEdited, type StorageMode } from '#app/data/record/storage-mode.ts'
import { defineProcedure } from '#app/store/procedure.ts'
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
  value: string | string[]
}

/** A day has one record of a choice: it is found, changed, made or deleted in one step. */
const putChoice = defineProcedure('putChoice', (tx, { given, value }: Choice) => {
  const { calendarUuid, formName, date } = given
  const stored = tx.find(formRecordsOfDays({ uuid: calendarUuid }, dayOf(date), dayOf(date), [formName]).sort('updatedAt', 'uuid'))
  const record = stored.at(-1) ?? DbMenstruation.of(given)
  if (value.length) record.mergeDataString({ [formName]: value })
  // Two phones may have chosen apart: what the other one chose would come back.
  const changed = value.length ? [record] : stored
  for (const one of changed) {
    one.isDelete = value.length === 0
    one.updateKeyLastTime(formName)
    one.storageMode = modeOfEdited(one, given.storageMode)
    putChanged(tx, one)
  }
})

export const saveChoice = (app: DbApps, calendar: DbAppsCalendar, day: Day, value: string | string[]) =>
  putChoice({
    given: {
      userId: getUserId(),
      calendarUuid: calendar.uuid,
      calendarId: calendar.remoteId ?? 0,
      storageMode: calendar.getStorageModel(),
      formName: app.formName,
      date: atTimeOfDay(day, getTimeOfDay(now())),
    },
    value,
  })
