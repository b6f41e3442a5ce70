import { add, monthEnd, monthStart, type Day } from '#app/base/time.ts'
import type { Cancel } from '#app/base/lifetime.ts'
import { dbMenstruations, dbWhereMenstruation, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { voiceForms } from '#app/data/menstruation/voice-record-context.ts'
import { countPages, currentDay, pageOf, timesOn } from '#app/services/records/day-pages.ts'
import { getVoiceSayApps } from '#app/services/records/voice-say-apps.ts'
import { not } from '#app/store/condition.ts'
import { liveQuery } from '#app/store/live-query.ts'

interface Place {
  uuid: number
}

/** Words, photos and recordings. What was entered into a form has pages of its own. */
function timelineForms() {
  const entered = new Set(getVoiceSayApps().map(({ formName }) => formName))
  return ['', ...voiceForms].filter((form) => !entered.has(form))
}

const timelineRecords = (calendar: Place) =>
  dbWhereMenstruation(calendar)
    .where({ isDelete: false }, ({ formName }) => formName.isIn(timelineForms()))
    .sort('-date', '-createdAt')

const pinMark = 'is_top_index'
const noteMark = 'parent_id_index'

export const pinnedRecords = (calendar: Place) =>
  timelineRecords(calendar).where(({ words }) => words.hasStart(pinMark))

/** Today's page shows pinned records above the others, and follow-up notes only with what they follow. */
export function recordsOfDay(calendar: Place, day: Day) {
  const records = timelineRecords(calendar).where(({ date }) => date.between(...timesOn(day)))
  if (day !== currentDay()) return records
  return records.where(({ words }) => not(words.hasStart(pinMark)), ({ words }) => not(words.hasStart(noteMark)))
}

/** Whether the day's page will have this record, which was written just now. */
export function isOfDay(calendar: Place, day: Day, { calendarUuid, formName, date }: DbMenstruation) {
  return calendarUuid === calendar.uuid && timelineForms().includes(formName) && pageOf(date!) === day
}

/** Those of the month and of the ones beside it, which a finger may draw into view. */
export function daysWithRecords(calendar: Place, month: Day, show: (days: Day[]) => void): Cancel {
  const [first, last] = [monthStart(add(month, { months: -1 })), monthEnd(add(month, { months: 1 }))]
  const records = () => timelineRecords(calendar).where(({ date }) => date.between(...timesOn(first, last)))
  return liveQuery([dbMenstruations], () => countPages(records()), (counts) => show([...counts.keys()] as Day[]))
}
