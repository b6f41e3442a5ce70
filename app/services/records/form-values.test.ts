import { expect, test } from 'vitest'
import type { JsonMap } from '#app/base/json.ts'
import { DbApps } from '#app/data/apps/db-apps.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { saveAll } from '#app/store/row.ts'
import { valuesOfForm } from './form-values.ts'

const type = (id: number, formName: string, record_form: object) =>
  DbApps.of({ id, formName, options: JSON.stringify({ record_form }) })

const record = (date: string, formName: string, values: JsonMap, more: Partial<DbMenstruation> = {}) =>
  DbMenstruation.of({ calendarUuid: 7, date: `2024-05-${date}:00.000000`, formName, dataString: JSON.stringify(values), ...more })

test('what a form was filled in with is added up day by day', async () => {
  await openLocalStore()
  await saveAll([
    type(1, 'baby_bottle', { form_list: [{ form_category: 'title', from_identify: 'sub_weight' }] }),
    type(2, 'exercise', { form_options: [{ value: '散步' }, { value: '跑步' }] }),
    record('02 08:00', 'baby_bottle', { sub_weight: '120' }),
    record('02 23:59', 'baby_bottle', { sub_weight: '90.5' }),
    record('03 08:00', 'baby_bottle', { sub_weight: '60' }),
    record('03 09:00', 'baby_bottle', { sub_weight: '60' }, { isDelete: true }),
    record('03 09:00', 'baby_bottle', { sub_weight: '60' }, { calendarUuid: 8 }),
    record('04 00:00', 'baby_bottle', { sub_weight: '60' }),
    record('02 00:00', 'baby_sleep', { sleep: { start_timer: '2024-05-02 08:00:00', end_timer: '2024-05-02 09:00:00' } }),
    record('02 00:00', 'daily_life', { mood: '开心', exercise: ['散步', '跑步'] }),
    record('02 07:00', 'exercise', { exercise: '散步' }),
  ])
  const valuesOf = (formName: string) =>
    valuesOfForm({ calendarUuid: 7, formName, start: '2024-05-01 00:00:00.000000', end: '2024-05-03 23:59:59.999999' })
  expect(await valuesOf('baby_bottle')).toEqual([
    { day: '2024-05-02', count: 2, sum: 210.5, choices: {} },
    { day: '2024-05-03', count: 1, sum: 60, choices: {} },
  ])
  expect(await valuesOf('baby_sleep')).toMatchObject([{ count: 1, sum: 3600 }])
  expect(await valuesOf('exercise')).toMatchObject([{ count: 2, choices: { 散步: 2, 跑步: 1 } }])
})
