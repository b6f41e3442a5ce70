import { add, daysBetween, type Day } from '#app/base/time.ts'

/** What is known of a calendar's periods, seen from today. */
export interface Cycle {
  /** The first days of its periods, the latest first. */
  starts: readonly Day[]
  /** Their last days, as far as they were marked, the latest first. */
  ends: readonly Day[]
  /** From the first day of one period to that of the next. */
  cycleDays: number
  periodDays: number
  today: Day
}

export type CyclePhase = 'period' | 'expected' | 'ovulation' | 'fertile'

/** Each day has one phase, or none. */
export function phaseOf(cycle: Cycle, day: Day): CyclePhase | undefined {
  if (periodStart(cycle, day)) return 'period'
  if (isExpected(cycle, day)) return 'expected'
  return fertilityOf(cycle, day)
}

/** The first day of the recorded period that the day belongs to. */
export function periodStart(cycle: Cycle, day: Day): Day | undefined {
  const { starts, ends, periodDays, today } = cycle
  const latest = starts[0]
  if (!latest || day > today) return undefined
  if (day < latest) return earlierPeriodStart(cycle, day)
  const end = ends.find((end) => end >= latest) ?? after(latest, periodDays - 1)
  return day <= end ? latest : undefined
}

/** An earlier period is no longer than the usual one, also when its end was marked late or never. */
function earlierPeriodStart({ starts, ends, periodDays }: Cycle, day: Day) {
  const recent = starts.filter((start) => start <= day && start > after(day, -periodDays))
  const first = recent.at(-1)
  const isOver = recent[0]! < day && ends.includes(recent[0]!)
  if (!first || isOver) return undefined
  const end = ends.find((end) => end > first && end < after(first, periodDays))
  return !end || day <= end ? first : undefined
}

/** How long the next period has been overdue. After a second cycle without one nothing is said any more. */
function daysLate({ starts, cycleDays, today }: Cycle) {
  const passed = starts[0] ? daysBetween(starts[0], today) : 0
  return passed > cycleDays && passed < 2 * cycleDays ? passed - cycleDays : 0
}

/** The first day of the calculated cycle that the day lies in. While a period is late, it is expected today. */
function calculatedStart(cycle: Cycle, day: Day) {
  const start = cycle.starts.find((start) => start < day)
  if (!start) return undefined
  const first = after(start, daysLate(cycle))
  const cycles = Math.max(Math.floor(daysBetween(first, day) / cycle.cycleDays), 0)
  return after(first, cycles * cycle.cycleDays)
}

/** Whether a period is foreseen on the day; one that has been ended isn't. */
function isExpected(cycle: Cycle, day: Day) {
  const start = day < cycle.today ? undefined : calculatedStart(cycle, day)
  if (!start || day >= after(start, cycle.periodDays)) return false
  return !cycle.ends.some((end) => end >= start && end < after(start, cycle.cycleDays))
}

function fertilityOf(cycle: Cycle, day: Day) {
  const next = nextStart(cycle, day)
  const ovulation = next && after(next, -14)
  if (!ovulation || day < after(ovulation, -5) || day >= after(ovulation, 5)) return undefined
  return day === ovulation ? 'ovulation' : 'fertile'
}

/** The first day of the next period, marked or calculated. */
function nextStart(cycle: Cycle, day: Day) {
  const { starts, cycleDays, today } = cycle
  const marked = starts.findLast((start) => start > day)
  const start = marked ? undefined : calculatedStart(cycle, day)
  if (!start || day <= start) return marked
  // Nobody knows what became of the cycles that went by without a mark.
  const isUnknown = day < today && day >= after(starts[0]!, cycleDays)
  return isUnknown ? undefined : after(start, cycleDays)
}

const after = (day: Day, days: number) => add(day, { days })

const titles: Record<Exclude<CyclePhase, 'period'>, string> = {
  expected: '预测处于月经期',
  ovulation: '预测处于最佳受孕期',
  fertile: '预测处于易孕期',
}

/** The day's phase in words. */
export function cycleTitle(cycle: Cycle, day: Day) {
  if (!cycle.starts.length) return '您还未设置开始月经日期。您可以选择使用上一次月经开始时间，或者等待月经开始后再进行设置。'
  const phase = phaseOf(cycle, day)
  if (phase === 'period') return `开始月经，现在是第${daysBetween(periodStart(cycle, day)!, day) + 1}天月经`
  return phase ? titles[phase] : '预测处于安全区'
}
