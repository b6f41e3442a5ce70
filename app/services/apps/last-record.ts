import type { DbApps } from '#app/data/apps/db-apps.ts'
import { dbMenstruations, type DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'

/** Shows the two newest records of these types, or of types below them, now and after each change. */
export function getLastRecord(apps: readonly DbApps[], { uuid }: { uuid: number }, show: (records: DbMenstruation[]) => void) {
  const formNames = apps.flatMap((app) => [app, ...app.getSubApps()]).map(({ formName }) => formName)
  return dbMenstruations
    .where({ isDelete: false, calendarUuid: uuid }, ({ formName }) => formName.isIn(formNames))
    .sort('-createdAt')
    .limit(2)
    .live(show)
}
