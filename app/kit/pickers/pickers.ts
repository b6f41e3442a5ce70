/*
 * Shows the wheel pickers and the action sheet, each as a page drawn up in a bottom sheet. A show
 * function fills in defaults, hands them to its view as props and returns the sheet's promise,
 * which brings the choice or undefined. The wheel pickers spread `wheelsStay` into the options;
 * the action sheet doesn't, so it can still be drawn down. The last function builds on the time
 * picker: it asks for a time and stores it in a record through `saveChange`.
 */
import type { Lunar } from '#app/base/lunar/lunar.ts'
import { getTimeOfDay } from '#app/base/time-of-day.ts'
import { now, today, type Day, type WallTime } from '#app/base/time.ts'
import type { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { atTimeOfPage } from '#app/services/records/day-pages.ts'
import { isSame } from '#app/store/merge.ts'
import { definePage } from '../navigation/page.ts'
import { saveChange } from '../save-change.ts'
import { showPlatformModalBottomSheet, type SheetChrome } from '../sheet/sheet.ts'

/**
 * The views are imported inside functions, so a picker's component is loaded when its page is
 * first needed and not together with this module.
 */
const lunarDatePicker = definePage({ name: 'lunar-date-picker', view: () => import('./LunarDatePicker.vue') })
const timePicker = definePage({ name: 'time-picker', view: () => import('./TimePicker.vue') })
const datePicker = definePage({ name: 'date-picker', view: () => import('./DatePicker.vue') })
const dateTimePicker = definePage({ name: 'date-time-picker', view: () => import('./DateTimePicker.vue') })
const choicePicker = definePage({ name: 'choice-picker', view: () => import('./ChoicePicker.vue') })
const actionSheet = definePage({ name: 'action-sheet', view: () => import('./ActionSheet.vue') })
const dateRangePicker = definePage({ name: 'date-range-picker', view: () => import('./DateRangePicker.vue') })

/** A finger that turns a wheel must not draw the sheet down. */
export const wheelsStay = { enableDrag: false, showHandbar: false }

/** All pickers answer with nothing when they are closed without a choice. */
export const showLunarDatePicker = (initialDate?: Lunar) =>
  showPlatformModalBottomSheet(lunarDatePicker, { props: { initialDate }, ...wheelsStay })

/**
 * The default is worked out at each call, so the wheels start at the present time and not at the
 * time the module was loaded. Callers say `helpText`, while the view gets it as `title`.
 */
export const showPlatformTimePicker = (initialTime = getTimeOfDay(now()), { helpText: title = '选择时间' } = {}) =>
  showPlatformModalBottomSheet(timePicker, { props: { initialTime, title }, ...wheelsStay })

interface DatePicking extends Pick<SheetChrome, 'theme'> {
  title?: string
  firstDate?: Day
  lastDate?: Day
}

/**
 * Each option falls back by itself: a caller who gives only `lastDate` keeps 1900-01-01 as the
 * first day. `theme` goes to the sheet's frame and not into the props, unlike the rest.
 */
export const showPlatformDatePicker = (
  initialDate = today(),
  { title = '选择日期', firstDate = '1900-01-01', lastDate = '2099-12-31', theme }: DatePicking = {},
) => showPlatformModalBottomSheet(datePicker, { props: { title, initialDate, firstDate, lastDate }, theme, ...wheelsStay })

interface TimePicking {
  title?: string
  initialTime?: WallTime
  /**
   * Left out, it is today, whatever `initialTime` says, so a caller whose `initialTime` lies on an
   * earlier day gives this as well.
   */
  firstDate?: Day
  /**
   * Has no default, so the caller must decide how far ahead one may choose.
   */
  lastDate: Day
}

/** A day and its time. */
export const showPlatformDateAndTimePicker = ({
  title = '选择时间',
  initialTime = now(),
  firstDate = today(),
  lastDate,
}: TimePicking) =>
  showPlatformModalBottomSheet(dateTimePicker, { props: { title, initialTime, firstDate, lastDate }, ...wheelsStay })

/** Answers with the option's place. */
export const showChoicePicker = (title: string, options: readonly string[], initialIndex = 0) =>
  showPlatformModalBottomSheet(choicePicker, { props: { title, options, initialIndex }, ...wheelsStay })

/** Answers with the tapped one; "取消" stands below them. */
export const showActionSheet = <const Action extends string>(actions: readonly Action[], title?: string) =>
  showPlatformModalBottomSheet(actionSheet, { props: { actions, title } }) as Promise<Action | undefined>

/** From one day to another; at first the current one alone is chosen, unless a range is given. */
export const showCustomDatePicker = (
  firstDate: Day,
  currentDate: Day,
  lastDate: Day,
  initialRange: readonly [Day, Day] = [currentDate, currentDate],
) => showPlatformModalBottomSheet(dateRangePicker, { props: { firstDate, lastDate, initialRange }, ...wheelsStay })

/** Moves the record to another time of its day. */
export async function onShowEventChangeTimePicker(record: DbMenstruation) {
  const before = getTimeOfDay(record.getFormContext().getDate())
  const time = await showPlatformTimePicker(before)
  // A closed picker and an unchanged time both end here, and nothing is written.
  if (!time || isSame(time, before)) return undefined
  // The date must be set inside the callback: `saveChange` notes the row's values before it runs
  // it, and puts them back if storing fails. Set earlier, the new date would count as the old one
  // and stay.
  const isStored = await saveChange(record, () => (record.date = atTimeOfPage(record.getDate(), time)))
  // After a failure the caller gets the same undefined as after a closed picker; the user has
  // already been told by `saveChange`.
  return isStored ? time : undefined
}
