import { dbWhereMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { voiceForms } from '#app/data/menstruation/voice-record-context.ts'
import { or } from '#app/store/condition.ts'

/** The newest records of the calendar whose words or tags have the text in them. */
export const foundRecords = (text: string, calendar: { uuid: number }) =>
  dbWhereMenstruation(calendar)
    .where({ isDelete: false }, ({ formName }) => formName.isIn(['', ...voiceForms]))
    .where(({ dataString, keywords, indexWords }) =>
      or(dataString.containsAt('say', text), keywords.hasPart(text), indexWords.hasPart(text)),
    )
    .sort('-date')
    .limit(200)
