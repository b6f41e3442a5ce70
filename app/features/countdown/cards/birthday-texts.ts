/*
 * Writes the sentences of a birthday card from the event's birth time and the current clock. The
 * two lines keep no state: the caller passes a tap count, whose remainder chooses the variant. The
 * facts for the back are built as a full list first, and rows without a value drop out at the end.
 */
import { getDisplayAgeTitle } from '#app/base/ages.ts'
import { calculateConstellation, weekString } from '#app/base/date-texts.ts'
import { nextLunarBirthday, solarToLunar } from '#app/base/lunar/lunar.ts'
import { animalsYearString, lunarDayString, lunarFullDateString, lunarMonthString } from '#app/base/lunar/names.ts'
import { toPadLeft } from '#app/base/numbers.ts'
import { dayOf, daysBetween, millisecondsBetween, now, today, type Day, type WallTime } from '#app/base/time.ts'
import type { DbCalendarEvent } from '#app/data/events/db-calendar-event.ts'

const solar = (date: WallTime | Day) => `${dayOf(date)} 星期${weekString(date)}`

function lunar(date: WallTime | Day) {
  const converted = solarToLunar(date)
  // A date without a lunar counterpart is shown in its solar form instead of leaving the line
  // empty.
  return converted ? `${lunarFullDateString(converted)} 星期${weekString(date)}` : solar(date)
}

/** The next birthday and the day of birth, in both calendars. */
export function topLine(event: DbCalendarEvent, taps: number) {
  const [birth, next] = [event.eventTime ?? now(), event.getNextBirthday()]
  const coming = [() => lunar(next), () => solar(next)]
  const born = [() => solar(birth), () => lunar(birth)]
  // For other birthdays only tap 0 uses the order with the coming dates first. Tap 1 then reads
  // index 1 of the other order, so the sequence is lunar next, lunar birth, lunar next, solar
  // next, solar birth.
  const lines = event.isLunarBirthday() || taps === 0 ? [...coming, ...born] : [...born, ...coming]
  return lines[taps % lines.length]!()
}

const second = 1000
const minute = 60 * second
const hour = 60 * minute
const day = 24 * hour

/** Whole parts; a month counts as 30 days. */
const ages: readonly ((span: number) => string | false)[] = [
  (span) => parts(Math.floor(span / day), 30, '月'),
  (span) => parts(Math.floor(span / day), 7, '周'),
  (span) => span >= day && `${Math.floor(span / day)}天`,
  (span) => span >= minute && `${Math.floor(span / minute)}分钟`,
  (span) => span >= hour && `${Math.floor(span / hour)}小时`,
  (span) => `${Math.floor(span / second)}秒`,
]

/**
 * Zero days give false, which the caller turns into the sentence for a newborn. With 45 days, a
 * length of 30 gives 1月15天 and a length of 7 gives 6周3天.
 */
const parts = (days: number, length: number, unit: string) =>
  days > 0 && `${Math.floor(days / length)}${unit}${days % length}天`

/**
 * The absolute value keeps the span positive for a birth time that is still ahead.
 */
const spanSince = (birth: WallTime) => Math.abs(millisecondsBetween(birth, now()))

/** How far the birthday is, then how old the person is in one unit after the other. */
export function bottomLine(event: DbCalendarEvent, taps: number) {
  const { title = '', eventTime } = event
  // Seven variants for six units: tap 0 gives index -1, thus undefined, and falls through to the
  // countdown. Tap 3 gives index 2, the days; tap 7 is like tap 0.
  const ageIn = ages[(taps % (ages.length + 1)) - 1]
  if (ageIn && eventTime) {
    const age = ageIn(spanSince(eventTime))
    return age ? `${title}来到这个世界已经${age}了` : `${title}刚刚来到这个世界`
  }
  const left = event.getCountdownDaysLeftDays()
  return left ? `${left}天后是${title}的生日` : `今天是${title}的生日`
}

/** The back of the card. */
export function birthdayFacts(event: DbCalendarEvent): [label: string, value: string][] {
  const { eventTime: birth } = event
  if (!birth) return []
  const born = solarToLunar(birth)
  // On the first day this is 0, and the row is left out.
  const days = Math.floor(spanSince(birth) / day)
  const facts: [string, string | undefined | false][] = [
    ['✨ 生日', dayOf(birth)],
    ['🌙 农历', born && `${lunarMonthString(born)}月 ${lunarDayString(born)}`],
    ['🎂 周岁', getDisplayAgeTitle(birth)],
    ['⭐️ 星座', calculateConstellation(birth)],
    ['🐾 属相', born && animalsYearString(born.year)],
    ['💫 已来到世界', days > 0 && `${days} 天`],
    ['💝 下次生日', nextLunarBirthdayString(event)],
  ]
  // Drops undefined, false and empty values alike, so a row needs no check of its own above.
  return facts.filter((fact): fact is [string, string] => Boolean(fact[1]))
}

function nextLunarBirthdayString({ title = '', eventTime }: DbCalendarEvent) {
  // The birth time must be set; `birthdayFacts` returns early without one.
  const next = nextLunarBirthday(eventTime!, today())
  if (!next) return undefined
  // `day` is the lunar day here and hides the length of a day from above. The date is put together
  // from lunar numbers: 25 September 2026 is written as 2026-08-15.
  const { year, month, day } = solarToLunar(next)!
  const date = [year, toPadLeft(month), toPadLeft(day)].join('-')
  return `距离${title}的下一个农历生日(${date})还有 ${daysBetween(today(), next)}天 那天是星期${weekString(next)}`
}
