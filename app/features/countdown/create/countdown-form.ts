import { atTimeOfDay, getTimeOfDay, type TimeOfDay } from '#app/base/time-of-day.ts'
import { dayOf, today, type Day } from '#app/base/time.ts'
import { CalendarEventAttr, CountdownDaysAttr, CountdownDaysCardType } from '#app/data/events/countdown-event.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { followDate } from '#app/data/events/repeat/follow-date.ts'
import { morning, RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { RepeatUnit } from '#app/data/events/repeat/repeat-unit.ts'
import { isSame } from '#app/store/merge.ts'

/** What can be entered of a countdown; nothing of it is the countdown's own. */
export interface CountdownForm {
  title: string
  cardType: CountdownDaysCardType
  date: Day
  time: TimeOfDay
  /** The name of a tag, or nothing. */
  category: string
  isPinned: boolean
  isAgeShown: boolean
  /** Its event time is that of date and time. */
  rule: RepeatAttribute
}

export const newForm = (category = ''): CountdownForm => ({
  title: '',
  cardType: CountdownDaysCardType.countdownDay,
  date: today(),
  time: morning,
  category,
  isPinned: false,
  isAgeShown: false,
  rule: new RepeatAttribute(),
})

export function formOf(event: DbCalendarEvent): CountdownForm {
  const rule = event.findAttr(RepeatAttribute, CalendarEventAttr.repeatInterval) ?? new RepeatAttribute()
  const shown = RepeatAttribute.of({ ...rule, eventTime: rule.eventTime ?? event.eventTime }).getEventTime()
  return {
    title: event.title ?? '',
    cardType: event.getCountdownDaysCardType(),
    date: dayOf(shown),
    time: getTimeOfDay(shown),
    category: event.tags[0] ?? '',
    isPinned: event.isPinToTop === 1,
    isAgeShown: event.isLunarBirthday(),
    rule: rule.copy(),
  }
}

export const eventTimeOf = ({ date, time }: CountdownForm) => atTimeOfDay(date, time)

type Changes = Partial<CountdownForm>

export const changesOf = (form: CountdownForm, before: CountdownForm): Changes =>
  Object.fromEntries(Object.entries(form).filter(([name, value]) => !isSame(value, before[name as keyof CountdownForm])))

/** They were JSON meanwhile. */
export const restoreChanges = (form: CountdownForm, { rule, ...changes }: Changes) =>
  Object.assign(form, changes, rule && { rule: RepeatAttribute.fromJson({ ...rule }) })

/** Writes what was changed: what others made of the rest meanwhile stands. A new countdown gets everything. */
export function writeForm(event: DbCalendarEvent, form: CountdownForm, changes: Changes = form) {
  const { title, cardType, category, isPinned, isAgeShown } = changes
  if (title !== undefined) event.title = title.trim()
  if (isPinned !== undefined) event.isPinToTop = isPinned ? 1 : undefined
  if (category !== undefined) event.tags = category ? [category] : []
  if (cardType) event.setCountdownDaysCardType(cardType)
  if (event.isBirthdayCard() && (cardType ?? isAgeShown) !== undefined)
    event.setAttr(CountdownDaysAttr.isBirthdayAge, form.isAgeShown)
  writeTimes(event, form, changes)
}

/** The day that is shown and the time at which it rings are one; only what comes again has an end. */
function writeTimes(event: DbCalendarEvent, form: CountdownForm, changes: Changes) {
  const isMoved = Boolean(changes.date ?? changes.time)
  if (isMoved || !event.eventTime) event.eventTime = eventTimeOf(form)
  const hasRule = event.containsKey(CalendarEventAttr.repeatInterval)
  if (hasRule && !isMoved && !changes.rule) return
  const rule = form.rule.copy()
  if (isMoved || !rule.eventTime) rule.eventTime = eventTimeOf(form)
  if (rule.unit === RepeatUnit.none) rule.deadTime = undefined
  event.setRepeatAttribute(rule)
  event.deadTime = rule.deadTime
}

/** What comes again on this date goes along. */
export function moveTo(form: CountdownForm, date: Day) {
  const rule = form.rule.copy()
  followDate(rule, form.date, date)
  Object.assign(form, { date, rule })
}
