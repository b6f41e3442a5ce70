import type { Day } from '#app/base/time.ts'
import type { DbApps } from '#app/data/apps/db-apps.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import type { Calendar } from '#app/kit/calendar-source.ts'
import { definePage } from '#app/kit/navigation/page.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { FormViewController } from './form-view-controller.ts'

const recordForm = definePage({
  name: 'record-form',
  controller: FormViewController,
  view: () => import('./FormView.vue'),
})

/** Loads the code of the form, which will probably be opened soon. */
export const preloadRecordForm = () => void recordForm.load().catch(() => {})

/** Enters something of this type for the day, or changes the given entry; answers whether it was stored. */
export const openRecordForm = (app: DbApps, day: Day, calendar: Calendar, record?: DbMenstruation) =>
  showPlatformModalBottomSheet(recordForm, {
    arguments: { calendar, selectedDate: day },
    argv: { app, record },
  })
