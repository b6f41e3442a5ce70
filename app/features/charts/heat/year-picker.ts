/*
 * Shows YearPicker in a bottom sheet, handing it the given year as a prop.
 */
import { wheelsStay } from '#app/kit/pickers/pickers.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import YearPicker from './YearPicker.vue'

export const showYearPicker = (year: number) =>
  showPlatformModalBottomSheet(YearPicker, { props: { year }, ...wheelsStay })
