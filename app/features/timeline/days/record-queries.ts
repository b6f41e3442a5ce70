import type { Day } from '#app/base/time.ts'
import { dbWhereMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { voiceForms } from '#app/data/menstruation/voice-record-context.ts'
import { MenstruationServices } from '#app/services/records/menstruation-services.ts'
import { not } from '#app/store/condition.ts'
import { boundsOf, currentDay } from './day-bounds.ts'

interface Place {
  uuid: number
}

/** Words, photos and recordings. What was entered into a form has pages of its own. */
function timelineForms() {
  const entered = new Set(MenstruationServices.getVoiceSayApps().map(({ formName }) => formName))
  return ['', ...voiceForms].filter((form) => !entered.has(form))
}

const timelineRecords = (calendar: Place) =>
  dbWhereMenstruation(calendar)
    .where({ isDelete: false }, ({ formName }) => formName.isIn(timelineForms()))
    .sort('-date')

const pinMark = 'is_top_index'
const noteMark = 'parent_id_index'

export const pinnedRecords = (calendar: Place) =>
  timelineRecords(calendar).where(({ words }) => words.hasStart(pinMark))

/** Today's page shows pinned records above the others, and follow-up notes only with what they follow. */
export function recordsOfDay(calendar: Place, day: Day) {
  const records = timelineRecords(calendar).where(({ date }) => date.between(...boundsOf(day)))
  if (day !== currentDay()) return records
  return records.where(({ words }) => not(words.hasStart(pinMark)), ({ words }) => not(words.hasStart(noteMark)))
}
