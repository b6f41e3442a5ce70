import type { DbApps } from '#app/data/apps/db-apps.ts'
import { isChoice } from '#app/data/apps/record-form.ts'
import { formRecords } from './day-view.ts'

/** How many entries each of the types has in the calendar, by form name; a choice has one a day. */
export async function countEntries(calendar: { uuid: number }, types: readonly DbApps[]) {
  const formNames = types.map(({ formName }) => formName)
  const counts = await formRecords(calendar, formNames).countBy('formName')
  const days = types.filter(isChoice).map(async ({ formName }) => {
    const chosen = await formRecords(calendar, [formName]).countBy('date', 10)
    counts.set(formName, chosen.size)
  })
  await Promise.all(days)
  return counts
}
