import { apps } from '#app/data/apps/db-apps.ts'
import { hasRecordForm } from '#app/data/apps/record-form.ts'

const cycleTab = 'menstruation_settings'

/** Whatever has a form in one of the catalogue's tabs, each type once. The cycle has pages of its own. */
export function historyTypes() {
  const tabs = apps.all.filter(({ isCate, formName }) => isCate === 1 && formName !== cycleTab)
  const types = tabs.flatMap((tab) => tab.getSubApps()).flatMap((app) => [app, ...app.getSubApps()])
  return [...new Set(types)].filter(hasRecordForm)
}
