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
import { chosenIn, formRecordsOfDays } from './day-view.ts'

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

/** A day has one choice: it is found, changed, made or deleted in one step. */
const putChoice = defineProcedure('putChoice', (tx, { given, chosen, before }: Choice) => {
  const { calendarUuid, formName, date } = given
  const stored = tx.find(formRecordsOfDays({ uuid: calendarUuid }, dayOf(date), dayOf(date), [formName]).sort('updatedAt', 'uuid'))
  const theirs = chosenIn(stored.map(({ data }) => data), formName) ?? []
  const value = joinValues({ known: [before], ours: chosen, theirs }) as string | string[]
  const isGone = value.length === 0
  // Two phones may have chosen apart: what the other one chose would come back.
  for (const record of stored.length || isGone ? stored : [DbMenstruation.of(given)]) {
    if (!isGone) record.mergeDataString({ [formName]: value })
    record.isDelete = isGone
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
