import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setClock } from '#app/base/clock.ts'
import type { JsonMap } from '#app/base/json.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { ManualClock } from '#app/base/manual-clock.ts'
import { DbApps, getAppFormName } from '#app/data/apps/db-apps.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { dbMenstruations } from '#app/data/menstruation/db-menstruation.ts'
import { make } from '#app/kit/controller.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { saveAll } from '#app/store/row.ts'
import { FormViewController } from './form-view-controller.ts'

vi.hoisted(() => vi.stubGlobal('matchMedia', () => new EventTarget()))

const type = (id: number, formName: string, record_form?: JsonMap, children: number[] = []) =>
  DbApps.of({ id, formName, name: formName, options: JSON.stringify({ record_form }), children })

const number = (key: string) => ({ form_text_type: 'number_input', form_title: key, from_identify: key })
const time = { form_text_type: 'date_time', from_identify: 'time' }
const list = (...form_list: JsonMap[]) => ({ form_text_type: 'list', form_list })

let home: DbCalendarUserIndex

beforeEach(async () => {
  setClock(new ManualClock('2026-05-15T22:10'))
  setLoginUserId(2)
  await openLocalStore()
  await openMirrors()
  home = DbCalendarUserIndex.of({ calendarUuid: 1, userId: 2, uuid: 11 })
  await saveAll([
    DbAppsCalendar.of({ uuid: 1, remoteId: 10 }),
    home,
    type(1, 'bottle', list(number('amount'), time)),
    type(2, 'mood', { form_text_type: 'radio', form_options: [{ value: '开心' }, { value: '平静' }] }),
    type(3, 'temperature', list(number('temperature'), time)),
    type(4, 'medicine', { form_text_type: 'muti_radio', form_options: [{ value: '钙片' }, { value: '感冒药' }] }),
    type(5, 'health', undefined, [3, 4, 2]),
    Object.assign(type(6, 'growth', undefined, [1, 3]), { category: 'tabBar' }),
    type(7, 'baby_sleep', list({ form_text_type: 'sleep', from_identify: 'sleep', is_required: 1, form_title: '睡眠' })),
  ])
})
afterEach(() => setClock())

async function open(formName: string, selectedDate = '2026-05-15') {
  const controller = make(FormViewController, {
    arguments: { current: home, selectedDate, argv: { app: getAppFormName(formName)! } },
  })
  await vi.waitFor(() => expect(controller.entries).not.toEqual([]))
  return controller
}

const stored = () => dbMenstruations.where({ isDelete: false }).sort('date', 'formName').pick('date', 'formName', 'dataString')

test('an entry lies on the chosen day at its own time, and is one however often it is saved', async () => {
  const controller = await open('bottle', '2026-05-03')
  const [amount, time] = controller.entries[0]!.form.formList
  expect(await controller.saveForm()).toBe(false)
  amount!.setValue('120')
  await controller.saveForm()
  time!.setValue('08:05')
  await controller.saveForm()
  expect(await stored()).toMatchObject([
    { date: '2026-05-03 08:05:00.000000', formName: 'bottle', dataString: '{"amount":"120","time":"08:05"}' },
  ])
  controller.selectedDay = '2026-05-04'
  await vi.waitFor(() => expect(controller.entries).not.toEqual([]))
  controller.entries[0]!.form.formList[0]!.setValue('90')
  await controller.saveForm()
  expect((await stored()).map(({ date }) => date)).toEqual(['2026-05-03 08:05:00.000000', '2026-05-04 22:10:00.000000'])
})
