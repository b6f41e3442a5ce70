import { atTimeOfDay, getTimeOfDay, type TimeOfDay } from '#app/base/time-of-day.ts'
import { dayOf, today, type Day } from '#app/base/time.ts'
import { CalendarEventAttr, CountdownDaysAttr, CountdownDaysCardType } from '#app/data/events/countdown-event.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { followDate } from '#app/data/events/repeat/follow-date.ts'
import { morning, RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { RepeatUnit } from '#app/data/events/repeat/repeat-unit.ts'
import { changesOf } from '#app/kit/fields/changes-of.ts'
import { joinValues } from '#app/store/merge.ts'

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
  const rule = ruleOf(event)
  const shown = RepeatAttribute.of({ ...rule, eventTime: rule.eventTime ?? event.eventTime }).getEventTime()
  return {
    title: event.title ?? '',
    cardType: event.getCountdownDaysCardType(),
    date: dayOf(shown),
    time: getTimeOfDay(shown),
    category: event.tags[0] ?? '',
    isPinned: event.isPinToTop === 1,
    isAgeShown: event.isLunarBirthday(),
    rule,
  }
}

/** A copy: the event's own changes with its save. */
const ruleOf = (event: DbCalendarEvent) =>
  event.findAttr(RepeatAttribute, CalendarEventAttr.repeatInterval)?.copy() ?? new RepeatAttribute()

export const eventTimeOf = ({ date, time }: CountdownForm) => atTimeOfDay(date, time)

/** A draft also tells what the rule was: only so much of it comes back as was changed here. */
interface Kept extends Partial<CountdownForm> {
  opened?: RepeatAttribute
}

export const draftOf = (form: CountdownForm, before: CountdownForm): Kept => ({ ...changesOf(form, before), opened: before.rule })

/** They were JSON meanwhile. */
export function restoreDraft(form: CountdownForm, { rule, opened = form.rule, ...changes }: Kept) {
  Object.assign(form, changes, { rule: joinRules(opened, rule ?? opened, form.rule) })
}

const joinRules = (before: RepeatAttribute, ours: RepeatAttribute, theirs: RepeatAttribute) =>
  RepeatAttribute.of(joinValues({ known: [before], ours, theirs }))

/**
 * Writes what differs from the form as it was opened: what others make of the rest meanwhile stands. A new countdown
 * gets everything.
 */
export function writeForm(event: DbCalendarEvent, form: CountdownForm, opened?: CountdownForm) {
  const changes = opened ? changesOf(form, opened) : form
  const now = opened ? { ...formOf(event), ...changes } : form
  const { title, cardType, category, isPinned, isAgeShown } = changes
  if (title !== undefined) event.title = title.trim()
  if (isPinned !== undefined) event.isPinToTop = isPinned ? 1 : undefined
  if (category !== undefined) event.tags = category ? [category] : []
  if (cardType) event.setCountdownDaysCardType(cardType)
  if (event.isBirthdayCard() && (cardType ?? isAgeShown) !== undefined)
    event.setAttr(CountdownDaysAttr.isBirthdayAge, now.isAgeShown)
  const isMoved = Boolean(changes.date ?? changes.time)
  if (isMoved || !event.eventTime) event.eventTime = eventTimeOf(now)
  if (isMoved || changes.rule || !event.containsKey(CalendarEventAttr.repeatInterval))
    writeRule(event, opened ? joinRules(opened.rule, form.rule, ruleOf(event)) : form.rule.copy(), isMoved)
}

/** The day that is shown and the time at which it rings are one; only what comes again has an end. */
function writeRule(event: DbCalendarEvent, rule: RepeatAttribute, isMoved: boolean) {
  if (isMoved || !rule.eventTime) rule.eventTime = event.eventTime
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
