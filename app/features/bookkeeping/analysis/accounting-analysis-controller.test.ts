/*
 * Runs the analysis controller against a local store with the clock held at noon on 31 March 2024.
 * The first test saves entries at the very edges of the month and polls the figures, since they
 * arrive from a live query some time after a save or a switch of type. The second walks through
 * the ranges and checks only the text and whether a next step is open, both of which change at
 * once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { AccountingAnalysisController } from './accounting-analysis-controller.ts'

// vi.hoisted runs ahead of the imports, so matchMedia already exists while the imported modules
// are evaluated.
vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))

const topic = DbTags.of({ name: '记账', uuid: 2222222203, calendarUuid: 7 })
topic.setDefaultTheme()

const entry = (date: string, amount: number | undefined, theme: string[], formName = 'accounting_expense') =>
  DbMenstruation.of({ calendarUuid: 7, formName, date, theme, reservedNumberFields3: amount })

let controller: AccountingAnalysisController

beforeEach(async () => {
  // Must come before the controller is made, as its selectedDate is read from the clock on
  // creation.
  setClock(new ManualClock('2024-03-31T12:00'))
  await openLocalStore()
  await openMirrors()
  await DbAppsCalendar.of({ uuid: 7 }).save()
  const current = DbCalendarUserIndex.of({ calendarUuid: 7, uuid: 17 })
  await saveAll([current, DbTags.of({ name: '餐饮', calendarUuid: 7 })])
  controller = make(AccountingAnalysisController, { arguments: { current, argv: topic } })
})
afterEach(() => {
  controller.close()
  setClock()
})

/**
 * Days without a sum are left out, so an expectation names only the points that have one.
 */
const shown = () => ({
  expense: controller.totalExpense,
  income: controller.totalIncome,
  categories: controller.categorySummaries.map(({ tag, amount, percentage }) => [tag.name, amount, percentage]),
  days: controller.trend?.points.filter(({ sum }) => sum).map(({ name, sum }) => [name, sum]),
})

test('a month has whole days, an amount counts in each of its categories, and corrections are followed', async () => {
  const last = entry('2024-03-31 23:59:59.000000', 30, ['餐饮', '旅行'])
  await saveAll([
    last,
    entry('2024-03-01 00:00:00.000000', 20, ['餐饮']),
    entry('2024-03-01 08:00:00.000000', 5, []),
    entry('2024-03-02 08:00:00.000000', undefined, ['餐饮']),
    entry('2024-03-02 08:00:00.000000', 520, ['红包'], 'accounting_income'),
    entry('2024-02-29 23:59:59.999999', 1000, ['餐饮']),
    entry('2024-04-01 00:00:00.000000', 1000, ['餐饮']),
  ])
  // The last entry's 30 counts in both of its categories, so these add up to 50 + 30 = 80 while
  // the expense is 30 + 20 + 5 = 55. Shares are taken of the 80.
  const march = { expense: 55, income: 520, categories: [['餐饮', 50, 50 / 80], ['旅行', 30, 30 / 80]], days: [['1', 25], ['31', 30]] }
  await expect.poll(shown).toEqual(march)

  last.reservedNumberFields3 = 10
  await last.save()
  await expect.poll(shown).toMatchObject({ expense: 35, days: [['1', 25], ['31', 10]] })

  controller.toggleAnalysisType('income')
  await expect.poll(shown).toMatchObject({ expense: 35, categories: [['红包', 520, 1]], days: [['2', 520]] })
})

test('steps lead into the neighbouring month and never beyond today; a range of one’s own ends them', async () => {
  const text = () => controller.getDateRangeText()
  expect([text(), controller.canGoNext]).toEqual(['2024年3月', false])
  controller.goto(-1)
  expect([text(), controller.canGoNext]).toEqual(['2024年2月', true])
  controller.setTimeRange('week')
  // One month back from 31 March is 29 February, whose week runs from Monday the 26th to 3 March.
  expect([text(), controller.canGoNext]).toEqual(['02.26-03.03', true])
  controller.setCustomDateRange(['2023-12-24', '2024-01-06'])
  // Neither this step nor gotoToday moves a custom range.
  controller.goto(-1)
  controller.gotoToday()
  expect([text(), controller.canGoNext]).toEqual(['12.24-01.06', false])
  controller.setTimeRange('year')
  expect([text(), controller.canGoNext]).toEqual(['2024年', false])
})
