/*
 * Lets the user pick the end of the day, starting from the stored time if there is one.
 */
import { atTimeOfDay, getTimeOfDay } from '#app/base/time-of-day.ts'
import { today } from '#app/base/time.ts'
import { wheelsStay } from '#app/kit/pickers/pickers.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { userSettings } from '#app/services/settings/user-settings.ts'
import EndOfDayPicker from './EndOfDayPicker.vue'

/** Asks at which time of the next morning the user's day ends. */
export async function pickEndOfDay() {
  const stored = userSettings.endOfDayTime && getTimeOfDay(userSettings.endOfDayTime)
  const time = await showPlatformModalBottomSheet(EndOfDayPicker, { props: { stored }, ...wheelsStay })
  // A sheet closed without a time leaves the setting alone. Today's date merely carries the time,
  // since reading takes only the time of day.
  if (time) userSettings.endOfDayTime = atTimeOfDay(today(), time)
}
