/*
 * Turns a tapped menu entry into a change to the task's rule. An entry that already holds its
 * value is answered without asking, while an open one leads to a picker or a sheet first. The
 * functions on offer here don't touch the task: they hand back a ChangeRule for the caller to
 * apply, or undefined when nothing was picked or confirmed.
 */
import { getTimeOfDay, toHHMM } from '#app/base/time-of-day.ts'
import { add, dayStart, now, today, type WallTime } from '#app/base/time.ts'
import type { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { RepeatUnit } from '#app/data/events/repeat/repeat-unit.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'
import { changesOf } from '#app/kit/fields/changes-of.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { showPlatformDateAndTimePicker, showPlatformDatePicker, wheelsStay } from '#app/kit/pickers/pickers.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import type { CalendarOptionEventTime } from './calendar-option-event-time.ts'
import RepeatSheet from './RepeatSheet.vue'
import { setDeadTime, setEventTime, setOfferedEventTime, setRepeat, type ChangeRule } from './task-settings.ts'

/** What choosing an entry does to the task; nothing when the user thinks better of it. */
type Choice = Promise<ChangeRule | undefined>

export async function onRemindOptionOnTap({ time }: CalendarOptionEventTime): Choice {
  // An offered time may clear a deadline whose day ends before it, while a time the user picks
  // himself goes through setEventTime, which leaves the deadline alone.
  if (time) return setOfferedEventTime(time)
  const picked = await showPlatformDateAndTimePicker({ title: '提醒我', lastDate: add(today(), { days: 365 }) })
  return picked && (await isMeant(picked)) ? setEventTime(picked) : undefined
}

async function isMeant(time: WallTime) {
  if (time < now()) {
    snackbar('提示', '提醒时间只能在未来某一刻，不能小于当前时间')
    return false
  }
  const timeOfDay = getTimeOfDay(time)
  // Only the hour counts: 20:59 passes unasked, 21:00 to 23:59 needs a yes, and the hours after
  // midnight pass again.
  return timeOfDay.hour < 21 || confirm('重要的提醒', `您选择提醒的时间已经是夜晚 ${toHHMM(timeOfDay)}，确定要提醒吗？`)
}

export async function onDeadlineOptionOnTap({ time }: CalendarOptionEventTime): Choice {
  if (time) return setDeadTime(time)
  // Counted in days, not years: on 2026-06-10 the range runs from 2024-06-10 to 2028-06-09.
  const [firstDate, tomorrow, lastDate] = [-730, 1, 730].map((days) => add(today(), { days }))
  const day = await showPlatformDatePicker(tomorrow, { title: '设置截止日期', firstDate, lastDate })
  return day ? setDeadTime(dayStart(day)) : undefined
}

export async function onRepeatOptionOnTap({ unit }: CalendarOptionEventTime, rule: RepeatAttribute): Choice {
  if (unit !== RepeatUnit.custom) return setRepeat({ unit, value: 1, week: [], day: [] })
  const choice = await showRepeatCustomModelDialog(rule)
  // A sheet confirmed without changes counts as no choice, because setRepeat would still set the
  // deadline to timeZero.
  return choice && Object.keys(changesOf(choice, rule)).length ? setRepeat(choice) : undefined
}

const showRepeatCustomModelDialog = (rule: RepeatAttribute) =>
  showPlatformModalBottomSheet(RepeatSheet, { props: { rule }, ...wheelsStay })
