import type { DbApps } from '#app/data/apps/db-apps.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { formRecords } from '../records/day-view.ts'

/**
 * Shows the latest records of these types, or of types below them, now and after each change. What is entered
 * belatedly isn't the latest: by these, parents see when the child last ate.
 */
export function getLastRecord(apps: readonly DbApps[], calendar: { uuid: number }, show: (records: DbMenstruation[]) => void) {
  const formNames = apps.flatMap((app) => [app, ...app.getSubApps()]).map(({ formName }) => formName)
  return formRecords(calendar, formNames).sort('-date', '-uuid').limit(5).live(show)
}
