import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'

const homeAppsSheet = definePage({ name: 'home-apps', view: () => import('./HomeAppsSheet.vue') })

/** Chooses the record types on the calendar's home; each tap is stored. */
export const showHomeAppsSelectModalSheet = (member: DbCalendarUserIndex) =>
  showPlatformModalBottomSheet(homeAppsSheet, { props: { member } })
