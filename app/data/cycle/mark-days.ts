import { dayEnd, dayStart, type Day } from '#app/base/time.ts'
import { putChanged } from '#app/data/record/put-changed.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import type { Transaction } from '#app/store/transaction.ts'
import { DbMenstruationCalendar, dbMenstruationCalendars } from './db-menstruation-calendar.ts'

/** What isn't given stays as it is. */
export interface DayMarks {
  day: Day
  isStart?: boolean
  isEnd?: boolean
}

interface Place {
  calendarUuid: number
  calendarId: number
  userId: number
}

export const markDays = defineProcedure('markDays', (tx, { marks, ...place }: Place & { marks: readonly DayMarks[] }) => {
  for (const { day, ...flags } of marks) {
    for (const row of rowsOf(tx, place, day)) {
      row.calendarId ||= place.calendarId
      putMarker(tx, Object.assign(row, flags))
    }
  }
})

/** All that stand for the day, else the one to bring back, else a new one. */
function rowsOf(tx: Transaction, place: Place, day: Day) {
  const { calendarUuid } = place
  const ofDay = dbMenstruationCalendars.where({ calendarUuid }, ({ date }) => date.between(dayStart(day), dayEnd(day)))
  const rows = tx.find(ofDay.sort('uuid'))
  const standing = rows.filter(({ isDelete }) => !isDelete)
  return standing.length ? standing : [rows[0] ?? DbMenstruationCalendar.of({ ...place, date: dayStart(day) })]
}

/** A day without marks is deleted, not forgotten: the other phones must hear of it. */
function putMarker(tx: Transaction, marker: DbMenstruationCalendar) {
  marker.isDelete = !marker.isStart && !marker.isEnd
  if (marker.isDelete && !marker.localId) return
  putChanged(tx, marker)
}
