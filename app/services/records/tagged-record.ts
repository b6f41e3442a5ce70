import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { getNfcId } from '#app/data/record/db-attributes.ts'
import { getUserRoles } from '#app/services/calendars/user-calendars.ts'

/** The record to which a physical tag or a code leads, in any of the user's calendars. */
export function findTaggedRecord(tagId: string): Promise<DbMenstruation | undefined> {
  const calendars = getUserRoles().map(({ calendarUuid }) => calendarUuid!)
  const records = dbMenstruations.where({ isDelete: false }, ({ calendarUuid }) => calendarUuid.isIn(calendars))
  return records.where(({ words }) => words.has(getNfcId(tagId))).first()
}
