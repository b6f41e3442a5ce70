import type { DbApps } from '#app/data/apps/db-apps.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { formRecords } from '../records/day-view.ts'

/** Shows the two newest records of these types, or of types below them, now and after each change. */
export function getLastRecord(apps: readonly DbApps[], calendar: { uuid: number }, show: (records: DbMenstruation[]) => void) {
  const formNames = apps.flatMap((app) => [app, ...app.getSubApps()]).map(({ formName }) => formName)
  return formRecords(calendar, formNames).sort('-createdAt').limit(2).live(show)
}
