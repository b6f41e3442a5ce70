/*
 * Fills a real test server twice with the same wishes and then looks at it through the father's
 * phone. What the mother's side wrote has to reach him by way of the shared calendars.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { DbMenstruation } from '#app/data/menstruation/db-menstruation.ts'
import { runServer } from '#server/testing/running.ts'
import { people } from './family.ts'
import { fillServer } from './fill.ts'

let server: Awaited<ReturnType<typeof runServer>>
// void makes the hook return nothing, as Vitest takes a returned function for a clean-up.
beforeAll(async () => void (server = await runServer()))
afterAll(() => server.close())

/**
 * The newest message counts, as a phone may have been sent several; its last four characters are
 * the code.
 */
const readCode = (phone: string) =>
  server.lines.findLast((line) => line.startsWith(`sms ${phone} `))!.slice(-4)

test('both parents find the same family, and a second run adds nothing', async () => {
  const wishes = { address: server.address, readCode, count: 60, seed: 1 }
  await fillServer(wishes)
  await fillServer(wishes)
  const { client } = await server.phone(people.father.phone)
  const names = (await client.download('DbAppsCalendar')).map(({ role_name }) => role_name)
  // Exact, so a calendar added by the second run would fail here.
  expect(names).toEqual(['我的日历', '团团', '我们的小家'])
  const members = (await client.download('DbCalendarUserIndex')).map((json) => DbCalendarUserIndex.fromJson(json))
  expect(members.map((member) => member.getRelationship())).toEqual(expect.arrayContaining(['妈妈', '爸爸']))

  const records = (await client.download('DbMenstruation')).map((json) => DbMenstruation.fromJson(json))
  // One weight for each row of the growth table in baby-care.ts.
  expect(records.filter(({ formName }) => formName === 'weight')).toHaveLength(8)
  const first = records.find((record) => record.formName === 'voice_record' && record.isTop())!
  const [photo] = first.voiceRecordContext.images
  expect((await fetch(photo!)).headers.get('content-type')).toBe('image/jpeg')
})
