/*
 * Describes the three settings of a task, reminder, deadline and repetition, as data, so that one
 * piece of code can present them all. Choosing an option and clearing a setting both come down to
 * a `ChangeRule`, which is what `changeRule` of CalendarTaskDetailController takes and stores.
 */
import type { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { AlertTitleType } from '#app/data/events/repeat/repeat-titles.ts'
import {
  deadlineOptions,
  remindOptions,
  repeatOptions,
  type CalendarOptionEventTime,
} from '../editor/calendar-option-event-time.ts'
import { onDeadlineOptionOnTap, onRemindOptionOnTap, onRepeatOptionOnTap } from '../editor/pick-setting.ts'
import {
  setEmptyCalendarOptionEventRemindTime,
  setEmptyCalendarOptionEventTime,
  setEmptyCalendarOptionRepeat,
  type ChangeRule,
} from '../editor/task-settings.ts'

export interface TaskSetting {
  type: AlertTitleType
  icon: string
  /** Stands there while nothing is chosen. */
  hint: string
  /** What its menu offers at this moment. */
  options: () => CalendarOptionEventTime[]
  /**
   * Asynchronous, and may end in undefined, when there is no change to apply; callers have to
   * check for that.
   */
  choose: (option: CalendarOptionEventTime, rule: RepeatAttribute) => Promise<ChangeRule | undefined>
  /**
   * A rule in itself, not a call: it is handed on just like the result of `choose`.
   */
  clear: ChangeRule
}

export const settings: readonly TaskSetting[] = [
  {
    type: AlertTitleType.eventTime,
    icon: 'notifications',
    hint: '提醒我',
    options: remindOptions,
    choose: onRemindOptionOnTap,
    clear: setEmptyCalendarOptionEventRemindTime,
  },
  {
    type: AlertTitleType.deadTime,
    icon: 'calendar_month',
    hint: '设置截止日期',
    options: deadlineOptions,
    choose: onDeadlineOptionOnTap,
    clear: setEmptyCalendarOptionEventTime,
  },
  {
    type: AlertTitleType.repeatInterval,
    icon: 'event_repeat',
    hint: '重复',
    options: repeatOptions,
    choose: onRepeatOptionOnTap,
    clear: setEmptyCalendarOptionRepeat,
  },
]
