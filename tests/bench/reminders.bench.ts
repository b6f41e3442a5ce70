/*
 * Makes repeating events and times a single planReminders call over all of them; making the events
 * is not part of the time.
 */
import { now } from '#app/base/time.ts'
import { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'
import { RepeatAttribute } from '#app/data/events/repeat/repeat-attribute.ts'
import { RepeatUnit } from '#app/data/events/repeat/repeat-unit.ts'
import { planReminders } from '#app/services/reminders/plan.ts'
import type { Figure } from './figure.ts'

const units = Object.values(RepeatUnit)

/** Plans what a phone shall ring for, as its worker does after each change. */
export async function measure(count = 10_000): Promise<Figure[]> {
  const events = Array.from({ length: count }, (_, index) => makeEvent(index))
  const time = now()
  const start = performance.now()
  planReminders(events, { now: time, unseen: new Map() }, { defaultTimes: [], isHoliday: () => false })
  return [{ name: 'the reminders of 10,000 events', unit: 'ms', value: performance.now() - start, goal: 1000 }]
}

function makeEvent(index: number) {
  // Years run from 2010 to 2025, months from 01 to 09 and days from 10 to 19, so the fixed digits
  // always give a valid date: event 25 starts on 2019-08-15.
  const eventTime = `${2010 + (index % 16)}-0${1 + (index % 9)}-1${index % 10} 10:00:00.000000`
  const unit = units[index % units.length]
  const event = DbCalendarEvent.of({ title: '吃药', eventTime, eventType: ['task'] })
  // Two advance times for each event, the first of them 0.
  event.setRepeatAttribute(RepeatAttribute.of({ unit, eventTime, advanceRemindTime: [0, 86_400_000] }))
  return event
}
