/*
 * Lets a father join a child's calendar by QR code, lose his place and return with a new
 * invitation. The mother has no phone: she acts through a client, whose helpers from openMother
 * write records and read the server's rows. The order matters, since the invitation from before
 * his removal must fail afterwards and a fresh one must work. Pages without a way from home are
 * opened by their route.
 */
import { expect, test } from 'vitest'
import { qrCode } from '#app/kit/basics/qr-code.ts'
import { Client } from '#server/testing/client.ts'
import type { Phone } from '#tests/support/phone.ts'
import { startSystem, type System } from '#tests/support/system.ts'
import { holdBeforeCamera } from './camera.ts'
import { openHome, press, publish } from './entrance.ts'

type Row = Awaited<ReturnType<Client['call']>>

/** As the phones' clocks show it. */
const now = () => `${new Date().toLocaleString('sv', { timeZone: 'Asia/Shanghai' })}.000000`
const card = (phone: Phone, text: string) => phone.page.getByRole('article').filter({ hasText: text })

/** A mother with a child's calendar, in which she has written something. */
async function openMother(system: System) {
  const client = await Client.open(`http://localhost:${system.port}`)
  await client.logIn('13800000001', () => system.smsCode('13800000001'))
  const sent = { uuid: 77, role_name: '小满', style: 'childrenCalendar', attribute: '{}' }
  const { calendar } = await client.call('/calendar/create', { calendar: JSON.stringify(sent), apps_user: '{}' })
  const home = { calendar_id: calendar.id, calendar_uuid: calendar.uuid }
  // The caller gives a new uuid for each record, here 1 and 2, so that the second isn't taken for
  // a change of the first.
  const write = (uuid: number, say: string) => {
    const times = { event_date: now(), created_at: now(), updated_at: now() }
    const content = JSON.stringify({ voice_record: { say } })
    return client.upload({ DbMenstruation: [{ uuid, ...home, ...times, form_name: 'voice_record', content }] })
  }
  // Rows that belong to a calendar name it in calendar_id, while the calendar's own row has the
  // number as its id. The fallback lets one filter serve both.
  const rows = async (table: string) =>
    (await client.download(table)).filter((row) => (row.calendar_id || row.id) === calendar.id)
  const stored = async () => (await rows('DbAppsCalendar')).at(-1)!
  // Reads the code from the server at each call, because it doesn't stay the same. Calendar 12
  // with the code AB would give "12-AB".
  const invitation = async () => `${calendar.id}-${(await stored()).invite_code}`
  return { client, write, rows, stored, invitation }
}

const openCalendars = (phone: Phone) =>
  phone.page.evaluate(`void phone.pages.toNamed('/home/menstruation/menstruation-users')`)

const openChild = (phone: Phone) =>
  phone.page.evaluate(`{
    const current = phone.pages.getUserRoles().find(({ isShared }) => isShared)
    void phone.pages.toNamed('/home/menstruation/big-event', { arguments: { current } })
  }`)

async function enterCode(phone: Phone, invitation: string) {
  await phone.page.getByLabel('邀请码').fill(invitation)
  await press(phone, '确认')
}

test('a father scans his way into the child\'s calendar, is taken out of it, and comes back', async () => {
  const system = await startSystem()
  const mother = await openMother(system)
  await mother.write(1, '第一次笑')
  const [before, invitation] = [await mother.stored(), await mother.invitation()]

  const phone = await openHome(system, { mobile: '13800000002' })
  await publish(phone, '爸爸自己的一天')
  // The code is before the camera first, so the scan finds it as soon as it starts.
  await holdBeforeCamera(phone, qrCode(invitation))
  await openCalendars(phone)
  await press(phone, '扫一扫')
  await press(phone, '加入')
  await phone.page.getByRole('heading', { name: '记录工具' }).waitFor()
  await openChild(phone)
  await card(phone, '第一次笑').waitFor()
  // Joining must leave the calendar's row as it was, its invitation code included.
  expect(await mother.stored()).toEqual(before)

  const isFather = (row: Row) => row.is_shared && !row.is_delete
  const place = (await mother.rows('DbCalendarUserIndex')).find(isFather)!
  // The whole row is sent back, marked as deleted. The time in 2099 makes this change later than
  // the one that the row already holds.
  await mother.client.upload({ DbCalendarUserIndex: [{ ...place, is_delete: true, updated_at: '2099-01-01 00:00:00.000000' }] })
  await phone.page.getByText('你已经不在这个日历里了').waitFor()
  await phone.page.getByRole('button', { name: '小满' }).waitFor({ state: 'detached' })
  await press(phone, '输入邀请码')
  await enterCode(phone, invitation)
  // The invitation that let him in before is refused once he has been taken out.
  await phone.page.getByText('邀请码错误').waitFor()

  // Written while he is out, so it can reach him only through his return.
  await mother.write(2, '第一次翻身')
  await enterCode(phone, await mother.invitation())
  await press(phone, '确认加入')
  await phone.page.getByRole('heading', { name: '记录工具' }).waitFor()
  await openChild(phone)
  await card(phone, '第一次翻身').waitFor()
  // Four steps back lead over the opened pages to his home page, where his own record must have
  // outlasted joining, removal and return.
  for (const _ of [1, 2, 3, 4]) await press(phone, '返回')
  await card(phone, '爸爸自己的一天').waitFor()
})
