/*
 * Describes reminders as options with a label and a duration, and translates the advances and
 * times of a rule into a list of them. A duration carries both parts: whole days are split off by
 * division, and the rest is read as a time of day. A built-in option of the same kind and duration
 * is preferred; others get a label of their own, and then ticked and unticked ones are put in
 * order together.
 */
import { toSimpleTime } from '#app/base/date-texts.ts'
import { toHHMM, type TimeOfDay } from '#app/base/time-of-day.ts'
import { add, type WallTime } from '#app/base/time.ts'

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

/** One reminder that can be ticked. */
export interface RemindOption {
  /**
   * Built from the day flag and the duration, such as `true_32400000` for 9:00 on the day, so
   * equal reminders share it. "无" and "自定义" have fixed ones, since both have a duration of 0.
   */
  id: string
  label: string
  /** How long ahead, in milliseconds; whole days carry the time of day as their rest. For the day itself: from midnight. */
  duration: number
  timeOfDay: TimeOfDay
  /** On the event's own day, and not ahead of it. */
  isDayZero: boolean
  selected: boolean
}

/**
 * Whole days drop out: 33 hours give 9:00, as 33 % 24 is 9.
 */
const timeOf = (duration: number): TimeOfDay => ({
  hour: Math.floor(duration / hour) % 24,
  minute: Math.floor(duration / minute) % 60,
})

export const durationOf = ({ hour: hours, minute: minutes }: TimeOfDay) => hours * hour + minutes * minute

function makeOption(label: string, duration: number, given: Partial<Pick<RemindOption, 'id' | 'isDayZero'>> = {}): RemindOption {
  const { isDayZero = false, id = `${isDayZero}_${duration}` } = given
  return { id, label, duration, timeOfDay: timeOf(duration), isDayZero, selected: false }
}

const onTheDay = (time: TimeOfDay, label = `当天(${toHHMM(time)})`) =>
  makeOption(label, durationOf(time), { isDayZero: true })

export const builtInOptions: readonly RemindOption[] = [
  makeOption('无', 0, { id: 'none' }),
  onTheDay({ hour: 9, minute: 0 }, '当天(9:00)'),
  makeOption('提前 5 分钟', 5 * minute),
  makeOption('提前 10 分钟', 10 * minute),
  makeOption('提前 15 分钟', 15 * minute),
  makeOption('提前 30 分钟', 30 * minute),
  makeOption('提前 1 天(9:00)', day + 9 * hour),
  makeOption('提前 2 天(9:00)', 2 * day + 9 * hour),
  makeOption('提前 3 天(9:00)', 3 * day + 9 * hour),
  makeOption('提前一周(9:00)', 7 * day + 9 * hour),
  makeOption('自定义', 0, { id: 'custom' }),
]

export const isNone = ({ id }: RemindOption) => id === 'none'
export const isCustom = ({ id }: RemindOption) => id === 'custom'

/** So many days ahead at a time of day; 0 is the day itself. */
export const daysAhead = (days: number, time: TimeOfDay) =>
  days ? makeOption(`提前 ${days} 天(${toHHMM(time)})`, days * day + durationOf(time)) : onTheDay(time)

/** Midnight stands for 9 o'clock. */
export function weeksAhead(weeks: number, time: TimeOfDay) {
  // The 9 o'clock goes into the duration itself: three weeks at midnight become 3 × 168 + 9 = 513
  // hours.
  const at = durationOf(time) ? time : { hour: 9, minute: 0 }
  return makeOption(`提前 ${weeks} 周(${toHHMM(at)})`, 7 * weeks * day + durationOf(at))
}

/** The options that a rule's advances and times stand for; those that are listed already are ticked. */
export function withRule(advances: readonly number[], times: readonly TimeOfDay[], eventTime: WallTime): RemindOption[] {
  const ahead = advances.map((duration) => knownOr(({ isDayZero }) => !isDayZero, describeAdvance(duration, eventTime)))
  const onDay = times.map((time) => knownOr(({ isDayZero }) => isDayZero, onTheDay(time)))
  // Keyed by id, so a reminder that the rule names twice is listed once. The copies keep the
  // shared built-in options unticked.
  const chosen = new Map([...ahead, ...onDay].map((option) => [option.id, { ...option, selected: true }]))
  const rest = builtInOptions.filter(({ id }) => !chosen.has(id))
  const all = [...chosen.values(), ...rest]
  // A time on the event's day that is not built in, such as 7:30; 9:00 is not new.
  const isNew = ({ id, isDayZero }: RemindOption) => isDayZero && !builtInOptions.some((known) => known.id === id)
  const listed = all.filter((option) => !isNew(option)).sort((one, other) => place(one) - place(other))
  // New times on the day stand right after "无", in the order the rule gives them; the others are
  // sorted by duration.
  return listed.flatMap((option) => (isNone(option) ? [option, ...all.filter(isNew)] : option))
}

/**
 * Puts "无" before everything, even a duration of 0, and "自定义" after everything.
 */
const place = (option: RemindOption) => (isNone(option) ? -1 : isCustom(option) ? Infinity : option.duration)

/**
 * The kind must match too, because 9:00 on the day and 9 hours ahead are the same number. "自定义" is
 * passed over, as its 0 is no real duration.
 */
const knownOr = (isKind: (option: RemindOption) => boolean, option: RemindOption) =>
  builtInOptions.find((known) => isKind(known) && !isCustom(known) && known.duration === option.duration) ?? option

function describeAdvance(duration: number, eventTime: WallTime): RemindOption {
  const days = Math.floor(duration / day)
  const time = timeOf(duration)
  if (days > 0) {
    const at = durationOf(time) ? time : { hour: 9, minute: 0 }
    // 105 hours are 4 days and a rest of 9 hours, shown as "4 天(09:00)"; 14 days and 10 hours
    // divide by 7 and become "2 周(10:00)".
    const length = days % 7 ? `${days} 天` : `${days / 7} 周`
    // Without a rest 9:00 is shown, but the duration stays as the rule has it, so an untouched
    // rule is written back unchanged.
    return { ...makeOption(`提前 ${length}(${toHHMM(at)})`, duration), timeOfDay: at }
  }
  // Below one day the label names the moment itself: 20 minutes before an event at 20:00 is 19:40.
  const moment = toSimpleTime(add(eventTime, { milliseconds: -duration }), eventTime)
  return makeOption(`提前 ${time.hour ? `${time.hour} 小时` : `${time.minute} 分钟`}(${moment})`, duration)
}
