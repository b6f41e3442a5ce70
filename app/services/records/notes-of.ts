import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'

/** The follow-up notes of a record. */
export const notesOf = (record: DbMenstruation) =>
  dbMenstruations.where({ calendarUuid: record.calendarUuid, isDelete: false }, ({ words }) =>
    words.has(record.getSearchParentValue()),
  )
