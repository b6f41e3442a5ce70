import { now, type WallTime } from '#app/base/time.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { DbSchedule, dbSchedules } from './db-schedule.ts'

/** A reminder as it is planned, before it has a row. */
export interface PlannedReminder {
  typeId: number
  reminder: WallTime
  title: string
  isRepeat: boolean
}

const keyOf = ({ typeId, reminder }: PlannedReminder | DbSchedule) => `${typeId} ${reminder.slice(0, 16)}`

/**
 * Makes the rows what was planned. The same event and minute keep their row, since a notification on the screen leads
 * back by its id. Whoever has rung keeps a row that is there, and gets no new one.
 */
export const storePlan = defineProcedure('storePlan', (tx, planned: PlannedReminder[]) => {
  const stored = new Map(tx.find(dbSchedules.where()).map((row) => [keyOf(row), row]))
  const time = now()
  for (const reminder of planned) {
    const row = stored.get(keyOf(reminder))
    stored.delete(keyOf(reminder))
    if (row || reminder.reminder > time) tx.put(Object.assign(row ?? new DbSchedule(), reminder))
  }
  tx.remove(dbSchedules, [...stored.values()].map(({ localId }) => localId))
  return true
})
