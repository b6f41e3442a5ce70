/*
 * Checks the growth curve's bars, ratings and lines on records of one child in a local store. The
 * two form types are saved with the records, since a value is read through the form of its type.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { setLoginUserId } from '#app/base/login.ts'
import { DbApps } from '#app/data/apps/db-apps.ts'
import { AppsCalendarBabyCard } from '#app/data/calendar/baby-card.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { BabyGrowthCurveController } from './baby-growth-curve-controller.ts'

/**
 * A type with a single number field, named like the form itself, which is the key under which an
 * entry stores its value.
 */
const type = (id: number, formName: string) => {
  const form_list = [{ form_text_type: 'number_input', from_identify: formName, form_category: 'title' }]
  return DbApps.of({ id, formName, name: formName, options: JSON.stringify({ record_form: { form_text_type: 'list', form_list } }) })
}

/**
 * The value is a string as typed in, so an empty one stands for a form saved without a number.
 */
const entry = (formName: string, day: string, value: string) =>
  DbMenstruation.of({ formName, calendarUuid: 1, date: `${day} 08:00:00.000000`, dataString: JSON.stringify({ [formName]: value }) })

beforeEach(async () => {
  // The same user as in the calendar's index row below.
  setLoginUserId(2)
  await openLocalStore()
  await openMirrors()
})

// Counted from 31 January 2020, 4 and 6 February fall in week 0, and 1 May is day 91, the start of
// week 13. 8 May is day 98, past the weeks, and so gets a month.
test('each age has a bar, in weeks, then months, then in words; an empty entry has none and is not rated', async () => {
  const calendar = DbAppsCalendar.of({ uuid: 1, remoteId: 10 })
  calendar.updateBabyCard(AppsCalendarBabyCard.of({ babyBirthday: '2020-01-31 00:00:00.000000', babySex: '女' }))
  const home = DbCalendarUserIndex.of({ calendarUuid: 1, userId: 2, uuid: 11 })
  // Listed out of order, so the expected order of bars and ratings must come from the controller's
  // sorting.
  const entries = [
    entry('weight', '2025-04-03', '18'),
    entry('weight', '2020-05-08', '5.9'),
    entry('weight', '2020-05-01', '5.8'),
    entry('weight', '2020-02-06', '3.2'),
    entry('weight', '2020-02-04', '3.3'),
    entry('weight', '2020-02-05', ''),
    entry('height', '2020-02-04', '50'),
  ]
  await saveAll([type(1, 'weight'), type(2, 'height'), calendar, home, ...entries])
  const controller = make(BabyGrowthCurveController, { arguments: { current: home } })
  // All seven arrive, the empty one and the height included; leaving them out is up to the bars.
  await vi.waitFor(() => expect(controller.records).toHaveLength(7))
  expect(controller.barsOf('weight').map(({ label, value }) => `${label} ${value}`)).toEqual([
    '第0周 3.3',
    '第13周 5.8',
    '第4月 5.9',
    '5 岁\n2个月\n3 天 18',
  ])
  // In order of date, the third is the empty entry and the last the one at five years; neither
  // gets a rating. The weight and height of 4 February share a moment, but their equal ratings
  // make their order irrelevant.
  expect(controller.records.map((record) => controller.ratingOf(record).split(' ')[0])).toEqual(['正常', '正常', '', '正常', '正常', '正常', ''])
  const [upper] = controller.linesOf('height')
  // Comparing the whole filtered array also proves that the label occurs just once in the line.
  expect(upper!.filter(({ label }) => label === '第24月')).toEqual([{ label: '第24月', value: 88.9 }])
})
