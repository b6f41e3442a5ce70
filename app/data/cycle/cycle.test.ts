/*
 * Checks what is worked out from a cycle: the phase of a day, today's title, the marks offered for
 * a day, and the summary. The cases build their cycles from counts of days before one fixed today,
 * so the clock has no say in the results. Phases are drawn with one sign a day, which lets a whole
 * stretch be compared at once.
 */
import { describe, expect, test } from 'vitest'
import { add, type Day } from '#app/base/time.ts'
import { cycleTitle, phaseOf, type Cycle } from './cycle.ts'
import { markingsOf } from './markings.ts'
import { summaryOf } from './summary.ts'

const today = '2026-05-20'
const ago = (days: number): Day => add(today, { days: -days })

/** Days before today on which periods started and ended, the latest first. */
const cycleWith = (starts: number[], ends: number[] = [], lengths: Partial<Cycle> = {}): Cycle => ({
  starts: starts.map(ago),
  ends: ends.map(ago),
  cycleDays: 28,
  periodDays: 5,
  today,
  ...lengths,
})

const signs = { period: 'P', expected: 'E', ovulation: 'O', fertile: 'F' }

/** A sign for each day, `|` before today. */
function draw(cycle: Cycle, from: number, to: number) {
  const sign = (day: Day) => signs[phaseOf(cycle, day)!] ?? '.'
  const days = Array.from({ length: to - from + 1 }, (_, index) => from + index)
  // Day 0 is falsy, so the bar stands right before today's own sign; it adds a character but no
  // day.
  return days.map((day) => (day ? '' : '|') + sign(add(today, { days: day }))).join('')
}

// The two numbers are the first and last day drawn, counted from today. In the second case only
// day 0 is `P`, as a day to come can't belong to a recorded period; days 1 to 4 are `E`. The next
// start is day 28, so ovulation falls on day 14, within fertile days 9 to 18.
test.each<[string, Cycle, number, number, string]>([
  ['nothing marked', cycleWith([]), -2, 3, '..|....'],
  ['started today', cycleWith([0]), -1, 20, '.|PEEEE....FFFFFOFFFF..'],
  ['started today, over at once', cycleWith([0], [0]), -1, 5, '.|P.....'],
  ['ended on its fourth day', cycleWith([6], [3]), -7, 1, '.PPPP..|..'],
  ['longer than usual, and over', cycleWith([8], [1]), -9, 1, '.PPPPPPPP|.F'],
  ['two days late: expected from today on', cycleWith([30]), -3, 19, '...|EEEEE....FFFFFOFFFF.'],
  ['26 days late: still five days', cycleWith([54]), -1, 6, '.|EEEEE..'],
  ['silent for two cycles: expected in its old rhythm', cycleWith([60]), -1, 26, '.|E....FFFFFOFFFF.........EEE'],
  ['an earlier period, ended late', cycleWith([28, 56], [48]), -57, -49, '.PPPPP...'],
  ['an earlier period of one day', cycleWith([28, 56], [56]), -57, -53, '.P...'],
  ['ovulation fourteen days before the next start', cycleWith([2, 32]), -22, -10, '.FFFFFOFFFF..'],
])('%s', (_, cycle, from, to, days) => {
  expect(draw(cycle, from, to)).toBe(days)
})

// A start 14 days ago puts the next one 14 days ahead, which makes today the ovulation; after 28
// days today is itself the expected start.
test.each([
  [cycleWith([]), /^您还未设置开始月经日期/],
  [cycleWith([2]), /^开始月经，现在是第3天月经$/],
  [cycleWith([14]), /^预测处于最佳受孕期$/],
  [cycleWith([13]), /^预测处于易孕期$/],
  [cycleWith([28]), /^预测处于月经期$/],
  [cycleWith([7]), /^预测处于安全区$/],
])('today in words', (cycle, title) => {
  expect(cycleTitle(cycle, today)).toMatch(title)
})

describe('marks', () => {
  const cycle = cycleWith([3, 31], [1, 27])

  test.each<[string, number, string[]]>([
    ['a day to come', -1, []],
    ['the first day', 3, ['取消开始月经', '月经结束']],
    ['a day within', 2, ['月经结束']],
    ['the last day', 1, ['取消结束月经']],
    ['any other day', 20, ['月经开始']],
  ])('%s', (_, days, titles) => {
    expect(markingsOf(cycle, ago(days)).map(({ title }) => title)).toEqual(titles)
  })

  const marksOf = (cycle: Cycle, days: number, title: string) =>
    markingsOf(cycle, ago(days)).find((marking) => marking.title === title)!.marks

  test('a start goes with its own end, that of a one-day period too', () => {
    // The end 1 day ago stays out of it, because it lies behind the next start, 3 days ago.
    expect(marksOf(cycle, 31, '取消开始月经')).toEqual([{ day: ago(31), isStart: false }, { day: ago(27), isEnd: false }])
    expect(marksOf(cycleWith([3], [3]), 3, '取消开始月经')).toContainEqual({ day: ago(3), isEnd: false })
  })

  test('a period that ended earlier than it was said has one end', () => {
    expect(marksOf(cycle, 2, '月经结束')).toEqual([{ day: ago(1), isEnd: false }, { day: ago(2), isEnd: true }])
  })
})

describe('summary', () => {
  test('the latest cycle is compared with the one before', () => {
    // The latest cycle isn't over, so it counts the 28 days that were set: its ovulation is 4 days
    // ahead, and the fertile days run from yesterday to day 8.
    expect(summaryOf(cycleWith([10, 41, 67], [4, 38, 63]))).toEqual({
      latestStart: ago(10),
      averagePeriodDays: 5, // 7, 4 and 5
      averageCycleDays: 28, // 28, 31 and 26
      morePeriodDays: 3,
      moreCycleDays: -3,
      daysLater: 3,
      fertileDays: [ago(1), ago(-8)],
    })
  })

  test('a single cycle is as long as was set, and compared with nothing', () => {
    const summary = summaryOf(cycleWith([10], [], { cycleDays: 30, periodDays: 6 }))
    expect(summary).toMatchObject({ averagePeriodDays: 6, averageCycleDays: 30, morePeriodDays: 0, moreCycleDays: 0, daysLater: 0 })
  })
})
