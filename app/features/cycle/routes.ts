/*
 * Ties the cycle feature's paths to functions that build their pages on demand. Such a function
 * first imports its controller, then hands over the view as an import that is still to be run; the
 * help page has a view and no controller. Opening a path therefore loads only what that page
 * needs.
 */
import { definePage } from '#app/kit/navigation/page.ts'
import type { NamedPages } from '#app/kit/navigation/routes.ts'

async function cyclePage() {
  const { MenstruationAddController } = await import('./calendar/menstruation-add-controller.ts')
  return definePage({
    name: 'menstruation-add',
    controller: MenstruationAddController,
    view: () => import('./calendar/MenstruationAddView.vue'),
  })
}

async function summaryPage() {
  const { MenstruationSummaryController } = await import('./summary/menstruation-summary-controller.ts')
  return definePage({
    name: 'menstruation-summary',
    controller: MenstruationSummaryController,
    view: () => import('./summary/MenstruationSummaryPage.vue'),
  })
}

async function settingsPage() {
  const { CycleSettingsController } = await import('./settings/cycle-settings-controller.ts')
  return definePage({
    name: 'menstruation-settings',
    controller: CycleSettingsController,
    view: () => import('./settings/CycleSettingsView.vue'),
  })
}

/**
 * Two paths lead to cyclePage and two to settingsPage, so a change in either function shows under
 * both of its paths, with the same page name.
 */
export const pages: NamedPages = {
  '/home/menstruation/menstruation-add': cyclePage,
  '/home/pelloqMenstruation': cyclePage,
  '/home/menstruation/menstruation-summary': summaryPage,
  '/home/menstruation/menstruation-settings': settingsPage,
  '/home/menstruation/menstruation-remind': settingsPage,
  '/home/menstruation/menstruation-help-cycle': async () =>
    definePage({ name: 'menstruation-help-cycle', view: () => import('./help/MenstruationHelpCycleView.vue') }),
}
