/*
 * Reads the same filled-in forms in three ways: as the view of one day, as totals without a range,
 * and as sums day by day. Before each test the store is opened and filled with the types and their
 * records, and the tests themselves only read. Records that must be left out lie close beside
 * those that count, so a wrong filter shows up as a wrong number or an extra entry.
 */
import { beforeEach, expect, test } from 'vitest'
import type { JsonMap } from '#app/base/json.ts'
import { apps, DbApps } from '#app/data/apps/db-apps.ts'
import { hasRecordForm } from '#app/data/apps/record-form.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { formRecordsOfDays, viewOfDay } from './day-view.ts'
import { countEntries } from './entry-counts.ts'
import { valuesOfForm } from './form-values.ts'

/**
 * Without `record_form` JSON.stringify drops the key, so the options of 'calendar_journal' are
 * `{}`.
 */
const type = (id: number, formName: string, record_form?: object) =>
  DbApps.of({ id, formName, options: JSON.stringify({ record_form }) })

const record = (date: string, formName: string, values: JsonMap, more: Partial<DbMenstruation> = {}) =>
  DbMenstruation.of({ calendarUuid: 7, date: `2024-05-${date}:00.000000`, formName, dataString: JSON.stringify(values), ...more })

beforeEach(async () => {
  await openLocalStore()
  await openMirrors()
  await saveAll([
    type(1, 'baby_bottle', { form_text_type: 'list', form_list: [{ form_category: 'title', from_identify: 'sub_weight' }] }),
    type(2, 'exercise', { form_text_type: 'muti_radio' }),
    type(3, 'baby_sleep', { form_text_type: 'list' }),
    type(4, 'calendar_journal'),
  ])
  // The late bottle is saved before the early one, so the view has to sort them. The bottle of 4
  // May counts in the totals but lies just past the range of the last test. The diary entry has a
  // key named `exercise`, which must not become a choice of that form.
  await saveAll([
    record('02 23:59', 'baby_bottle', { sub_weight: '90.5' }),
    record('02 08:00', 'baby_bottle', { sub_weight: '120' }),
    record('03 08:00', 'baby_bottle', { sub_weight: '60' }),
    record('03 09:00', 'baby_bottle', { sub_weight: '60' }, { isDelete: true }),
    record('03 09:00', 'baby_bottle', { sub_weight: '60' }, { calendarUuid: 8 }),
    record('04 00:00', 'baby_bottle', { sub_weight: '60' }),
    record('02 00:00', 'baby_sleep', { sleep: { start_timer: '2024-05-02 08:00:00', end_timer: '2024-05-02 09:00:00' } }),
    record('02 10:00', 'calendar_journal', { exercise: '跳舞' }),
  ])
  // Both parents chose, each on a phone of their own.
  await record('02 20:00', 'exercise', { exercise: ['瑜伽'] }).save()
  // Saved later but with an earlier hour: the view still expects 瑜伽 first, so the hour doesn't
  // order the choices.
  await record('02 07:00', 'exercise', { exercise: ['散步', '跑步'] }).save()
})

test("a day's view has every entry by time, and all that two phones have ticked apart", async () => {
  const view = viewOfDay(await formRecordsOfDays({ uuid: 7 }, '2024-05-02').find())
  expect(Object.fromEntries([...view].map(([formName, { value }]) => [formName, value]))).toEqual({
    baby_bottle: [{ data: { sub_weight: '120' } }, { data: { sub_weight: '90.5' } }],
    baby_sleep: [{ data: { sleep: { start_timer: '2024-05-02 08:00:00', end_timer: '2024-05-02 09:00:00' } } }],
    exercise: ['瑜伽', '散步', '跑步'],
  })
})

test('the totals have all entries of all days, and one choice a day', async () => {
  const counts = await countEntries({ uuid: 7 }, apps.all.filter(hasRecordForm))
  // Four bottles: two on 2 May, one each on 3 and 4 May.
  expect(Object.fromEntries(counts)).toEqual({ baby_bottle: 4, baby_sleep: 1, exercise: 1 })
})

test('what a form was filled in with is added up day by day', async () => {
  const valuesOf = (formName: string) =>
    valuesOfForm({ calendarUuid: 7, formName, start: '2024-05-01 00:00:00.000000', end: '2024-05-03 23:59:59.999999' })
  // 120 + 90.5 = 210.5. Nothing was entered on 1 May, and such a day gets no row.
  expect(await valuesOf('baby_bottle')).toEqual([
    { day: '2024-05-02', count: 2, sum: 210.5, choices: {} },
    { day: '2024-05-03', count: 1, sum: 60, choices: {} },
  ])
  expect(await valuesOf('baby_sleep')).toMatchObject([{ count: 1, sum: 3600 }])
  // Two records, yet a count of 1: `valuesOfForm` joins a day's choices into one entry before it
  // adds up.
  expect(await valuesOf('exercise')).toMatchObject([{ count: 1, choices: { 散步: 1, 跑步: 1 } }])
})
