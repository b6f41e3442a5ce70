/*
 * Follows one yearly event from another member's upload to a reminder on the phone, through a
 * change of title made offline, and back to the server. The steps build on one another: the
 * reminder's id opens the event, and the row downloaded before the change is the measure for the
 * one after it. At the end the page's clock is moved by a day to see the countdown follow.
 */
import { expect, test } from 'vitest'
import { Client } from '#server/testing/client.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { openHome, press } from './entrance.ts'

/**
 * The coming year keeps the event ahead on whatever day the test runs. Even on 31 December, 7
 * April is still 97 days away, so the count can fall by one.
 */
const nextYear = new Date().getFullYear() + 1
const time = `${nextYear}-04-07 09:30:00`
/**
 * Month and day repeat what event_time says, so a change of the date has to be made in all of
 * them.
 */
const rule = { unit: 'year', close_remind: false, event_time: `${time}.000000`, year_month: 4, day: [7], advance_remind_time: [900000] }

/** Written in a calendar that others share, on another phone. */
const wedding = {
  uuid: 501, title: '结婚纪念日', event_time: time, event_type: ['notes', 'countdownDays'], tags: ['纪念日'], sort: 0, repeat_unit: 'year',
  remark: '[{"insert":"订那家有露台的餐厅\\n"}]', attribute: JSON.stringify({ cardType: 'memorial', repeatInterval: rule }),
}

/**
 * Gives undefined until the phone has planned the reminder, which is why it is polled before the
 * id is read.
 */
const idOfNotification = (phone: Phone) =>
  phone.page.evaluate(`phone.notifications.value.pending.find(({ title }) => title.includes('结婚纪念日'))?.id`)

test('a reminder starts the app without network; a new title changes nothing else for the family, and each day the number', async () => {
  const system = await startSystem()
  const other = await Client.open(`http://localhost:${system.port}`)
  await other.logIn('13800000001', () => system.smsCode('13800000001'))
  const sent = { uuid: 77, role_name: '我们家', style: 'otherCalendar', attribute: '{}' }
  const { calendar } = await other.call('/calendar/create', { calendar: JSON.stringify(sent), apps_user: '{}' })
  const home = { calendar_id: calendar.id, calendar_uuid: calendar.uuid }
  const times = { created_at: '2026-01-01 08:00:00.000000', updated_at: '2026-01-01 08:00:00.000000' }
  const stored = async () => (await other.download('DbCalendarEvent')).findLast(({ uuid }) => uuid === wedding.uuid)!

  const phone = await openHome(system, { alone: true })
  await phone.page.context().grantPermissions(['notifications'])
  await other.upload({ DbCalendarEvent: [{ ...wedding, ...home, ...times }] })
  const before = await stored()
  await expect.poll(() => idOfNotification(phone)).toBeTruthy()
  const id = await idOfNotification(phone)
  // The goto below loads the page afresh without network, so the app has to be kept on the phone
  // before the line goes.
  await phone.keepApp()
  await phone.goOffline()
  await phone.page.goto(new URL(`/?tapped=${id}`, phone.page.url()).href)
  await press(phone, '编辑')
  await phone.page.getByRole('textbox', { name: '标题' }).fill('结婚十周年')
  await press(phone, '保存')
  await phone.page.getByRole('heading', { name: '结婚十周年' }).waitFor()

  await phone.goOnline()
  await expect.poll(async () => (await stored()).title).toBe('结婚十周年')
  // These three are held apart from the comparison of the rest: updated_at may change with the
  // edit, and attribute is compared as parsed JSON, so that another order of its keys doesn't
  // count as a change.
  const { attribute, updated_at, timer_max_time, ...kept } = before
  const after = await stored()
  expect(after).toMatchObject({ ...kept, title: '结婚十周年' })
  expect(JSON.parse(after.attribute)).toEqual(JSON.parse(attribute))

  const daysLeft = async () => parseInt(await phone.page.getByText(/\d+\s*天/).last().innerText())
  const days = await daysLeft()
  // The old now is held in a constant of the block, since the new one calls it and would otherwise
  // call itself. Only Date.now is shifted, by 86400000 ms or one day; new Date() still gives the
  // real time. Pausing and resuming lets the app notice.
  await phone.page.evaluate(`{
    const { now } = Date
    Date.now = () => now() + 86400000
    phone.lifecycle.set('paused')
    phone.lifecycle.set('resumed')
  }`)
  await expect.poll(daysLeft).toBe(days - 1)
})
