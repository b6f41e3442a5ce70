import { getTabApps, hasRecordForm } from '#app/data/apps/record-form.ts'

/** Whatever has a form in one of the catalogue's tabs, each type once. */
export function historyTypes() {
  const types = getTabApps().flatMap((tab) => tab.getSubApps()).flatMap((app) => [app, ...app.getSubApps()])
  return [...new Set(types)].filter(hasRecordForm)
}
