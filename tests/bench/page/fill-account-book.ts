/*
 * Fills a database with a year of bookkeeping entries and offers two ways to sum them up: through
 * the controller of the analysis page and by direct grouped reads. Filling comes first, since it
 * opens the database and makes the controller that the first way relies on. Both ways cover the
 * same calendar, topic and range of days, which keeps their times comparable.
 */
import { generateUniqueId2 } from '#app/base/ids.ts'
import { temporalReady } from '#app/base/temporal.ts'
import { add, today } from '#app/base/time.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { AccountingAnalysisController } from '#app/features/bookkeeping/analysis/accounting-analysis-controller.ts'
import { make } from '#app/kit/controller.ts'
import { buildPageAccoutingQuery } from '#app/services/records/queries.ts'
import { openDatabase } from '#app/shell/open-database.ts'
import { connection } from '#app/store/connection.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'

const calendar = { uuid: 7 }
const topic = DbTags.of({ name: '记账', uuid: 2222222203, calendarUuid: calendar.uuid })
topic.setDefaultTheme()
const categories = ['餐饮', '购物', '交通', '宝宝用品', '医疗', '住房', '娱乐', '人情']
const portion = 500
let analysis: AccountingAnalysisController

/** A year of entries, one in twenty of them an income. */
export async function fillAccountBook(count: number) {
  await temporalReady
  await openDatabase(() => {})
  await openMirrors()
  const current = DbCalendarUserIndex.of({ calendarUuid: calendar.uuid, uuid: 17 })
  await saveAll([DbAppsCalendar.of(calendar), current])
  // The index decides everything: 0 is an income of today under 餐饮, 21 an expense of 21 days ago
  // under 住房 with the amount 21. Index 365 falls on today again. Incomes come at multiples of 20,
  // so they fall under 餐饮 and 医疗 alone.
  const newEntry = (index: number) =>
    DbMenstruation.of({
      calendarUuid: calendar.uuid,
      uuid: generateUniqueId2(),
      remoteId: index + 1,
      isSync: true,
      formName: index % 20 ? 'accounting_expense' : 'accounting_income',
      date: `${add(today(), { days: -(index % 365) })} 08:05:00.000000`,
      theme: [categories[index % categories.length]!],
      reservedNumberFields3: index % 300,
    })
  // With 1,200 entries the portions are 500, 500 and 200.
  for (let first = 0; first < count; first += portion) {
    const length = Math.min(portion, count - first)
    await saveAll(Array.from({ length }, (_, index) => newEntry(first + index)), { isSync: false, silent: true })
  }
  analysis = make(AccountingAnalysisController, { arguments: { current, argv: topic } })
}

/**
 * Both ends count, so 364 days back makes 365 days, as many as the entries are spread over.
 */
const year = [add(today(), { days: -364 }), today()] as const
const entries = buildPageAccoutingQuery(calendar, topic, { days: year })

/** All that the page of analysis shows. */
export const analyse = () =>
  new Promise<void>((done) => {
    // The listener is in place before the range is set, so the change of the trend can't slip by.
    // It removes itself at once, or later calls would pile up listeners.
    const stop = analysis.addEver(() => analysis.trend, () => {
      stop()
      done()
    })
    analysis.setCustomDateRange(year)
  })

/** The same sums as the database has them: of each kind, category and day. */
export const ask = () =>
  Promise.all(
    [{ by: 'formName' }, { by: 'theme' }, { by: 'date', length: 10 }].map((group) =>
      connection().read(entries.data, { total: 'sum', of: 'reservedNumberFields3', ...group }),
    ),
  )
