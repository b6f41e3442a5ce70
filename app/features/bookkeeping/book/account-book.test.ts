/*
 * Follows entries of an account book from the local store through the controllers that list, sum
 * and correct them. The list and the month's sums come from live queries, so those checks wait for
 * them, while the editor's values can be read at once. Each test starts with a clock at ten to
 * midnight on 29 February 2024 and with three categories: two for expenses and one that is the
 * usual category for income.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import '#app/shell/reactive-rows.ts'
import { setClock } from '#app/base/clock.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { make, start } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { AccountingEditController } from '../editor/accounting-edit-controller.ts'
import { AccountingStatisticsCardsController } from '../month/accounting-statistics-cards-controller.ts'
import { progressOf } from '../month/budget-progress.ts'
import { AccountingDialogController } from './accounting-dialog-controller.ts'

// Has to be in place before the imported modules are evaluated, hence the hoisting.
vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))

const topic = DbTags.of({ name: '记账', uuid: 2222222203, calendarUuid: 1 })
topic.setDefaultTheme()

let current: DbCalendarUserIndex
let clock: ManualClock

beforeEach(async () => {
  setClock((clock = new ManualClock('2024-02-29T23:50')))
  await openLocalStore()
  await openMirrors()
  current = DbCalendarUserIndex.of({ uuid: 101, userId: 0, calendarUuid: 1 })
  // The type decides which list of categories a tag belongs to, and the emoji is the sign the
  // editor gives to an entry of that category.
  const categories = [['餐饮', '🍜', 'expense'], ['交通', '🚇', 'expense'], ['其他收入', '🪙', 'income']].map(
    ([name, emoji, type], index) =>
      DbTags.of({ name, uuid: index + 1, calendarUuid: 1, tagType: [type!], attribute: JSON.stringify({ emoji }) }),
  )
  await saveAll([DbAppsCalendar.of({ uuid: 1 }), current, ...categories])
})

const entry = (reservedNumberFields3: number, day: string, values: Partial<DbMenstruation> = {}) =>
  DbMenstruation.of({ calendarUuid: 1, formName: 'accounting_expense', date: `${day} 08:00:00.000000`, reservedNumberFields3, ...values })

test('days and sums follow every change, and a new month begins with nothing', async () => {
  const [coffee, taxi, gift] = [entry(38, '2024-02-29'), entry(19.9, '2024-02-29'), entry(520, '2024-02-28', { formName: 'accounting_income' })]
  // Saved one after another, as the book lists the latest written first: taxi stands before
  // coffee.
  for (const written of [coffee, taxi, gift]) await written.save()
  const book = start(new AccountingDialogController(topic), { arguments: { current } })
  const month = start(new AccountingStatisticsCardsController(topic), { arguments: { current } })
  const shown = () => ({
    days: book.days.map(({ key, rows }) => [key, rows]),
    sums: [month.expense, month.income],
  })
  await vi.waitFor(() => expect(shown()).toEqual({ days: [['2024-02-29', [taxi, coffee]], ['2024-02-28', [gift]]], sums: [57.9, 520] }))

  await taxi.delete()
  // Moving the coffee to the 28th does not make it newer. It stands below the gift, which was
  // written after it.
  await Object.assign(coffee, { date: '2024-02-28 08:00:00.000000', reservedNumberFields3: 36 }).save()
  await vi.waitFor(() => expect(shown()).toEqual({ days: [['2024-02-28', [gift, coffee]]], sums: [36, 520] }))

  // 23:50 and 15 minutes make 00:05 on 1 March, so the month moves on and both sums fall to 0.
  await clock.advance(15 * 60_000)
  await vi.waitFor(() => expect([month.month, shown().sums]).toEqual([['2024-03-01', '2024-03-31'], [0, 0]]))
  for (const controller of [book, month]) controller.close()
})

test('a correction changes what was changed, and leaves alone what others corrected meanwhile', async () => {
  const lunch = entry(12.345, '2024-02-29', {
    theme: ['餐饮', '交通'], themeUuids: ['2222222203', '77'], classOf: ['午饭'], keywords: ['餐饮'], reservedStringFields: '餐饮 - 午饭',
  })
  await lunch.save()
  // Makes an editor on the same entry with some changes, but does not save. The editor remembers
  // the entry as it stands at this moment.
  const edit = (changes: AccountingEditController['changes']) => {
    const editor = make(AccountingEditController, { arguments: { current, argv: lunch } })
    editor.change(changes)
    return editor
  }
  // Opened before the other correction is saved, so this editor still knows the old amount and the
  // empty remark. Saving it second must keep the 36, which it never changed, and join the two
  // remarks.
  const mine = edit({ category: '交通', subCategory: '', remark: '打车去的' })
  await edit({ amount: '36', remark: '两个人' }).save()
  await mine.save()
  // The new category replaces the old one in the theme but is added to the keywords, and theme
  // uuids that belong to no category stay.
  expect(lunch).toMatchObject({
    reservedNumberFields3: 36,
    theme: ['交通'],
    themeUuids: ['2222222203', '77'],
    classOf: [],
    keywords: ['餐饮', '交通'],
    reservedStringFields: '交通',
    date: '2024-02-29 08:00:00.000000',
  })
  expect(JSON.parse(lunch.attribute)).toEqual({ CalendarEventThemes: { themes: ['交通'] }, remark: '两个人\n打车去的' })
})

test('a sign goes with its category, unless it was chosen', async () => {
  const lunch = entry(12, '2024-02-29', { theme: ['餐饮'] })
  // The same sign as the category's own, so it does not count as chosen and gives way to the next
  // category's.
  lunch.setIconString('🍜')
  await lunch.save()
  const editor = make(AccountingEditController, { arguments: { current, argv: lunch } })
  editor.changeCategory('交通')
  expect(editor.values.icon).toBe('🚇')
  // Differs from the 🚇 of the current category, which marks it as the user's choice.
  editor.change({ icon: '🎈' })
  editor.changeCategory('餐饮')
  expect(editor.values.icon).toBe('🎈')
})

test('an entry without a category gets the usual one of its kind', async () => {
  const found = entry(5, '2024-02-29')
  await found.save()
  const editor = make(AccountingEditController, { arguments: { current, argv: found } })
  // Only the kind is changed. The category is filled in from the usual one on saving, and the
  // amount of 5 stays.
  editor.change({ isExpense: false })
  await editor.save()
  expect(found).toMatchObject({ formName: 'accounting_income', theme: ['其他收入'], reservedStringFields: '其他收入', reservedNumberFields3: 5 })
})

// Percentages are rounded down, so 139.9 of 200, which is 69.95%, is still low, and they stop at
// 100 when 250 of 200 are spent. 0.1 + 0.2 is slightly more than 0.3 in floating point and must
// still give 100.
test.each([
  [58, 200, 29, 'low'],
  [139.9, 200, 69, 'low'],
  [140, 200, 70, 'high'],
  [0.1 + 0.2, 0.3, 100, 'full'],
  [250, 200, 100, 'full'],
])('%d of %d spent are %d%%', (expense, budget, percent, level) => {
  expect(progressOf(expense, budget)).toMatchObject({ percent, level })
})
