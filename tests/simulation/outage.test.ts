/*
 * Publishes a record while the server refuses to store rows, counts the sync calls of that hour,
 * then ends the outage and compares what the phone shows with the server's row.
 */
import { expect, test, vi } from 'vitest'
import { paths } from '#protocol/names.ts'
import { Phone } from './phone.ts'
import { found, startThread } from './simulate.ts'

const minute = 60_000

test('a server that can store nothing for an hour is asked rarely, and then gets the record as it was written', async () => {
  const { world, core, outage, network, family } = found(1)
  const owner = await family.logIn('phone', '13800000001')
  const phone = new Phone(world, network, { name: 'phone', owner, family, startThread, hearSaved() {} })
  await phone.open()
  await world.pass(minute)
  const calls = vi.spyOn(core, 'call')
  outage.lasts = true
  void phone.use((page) => page.publish(family.calendar.uuid, '早饭'))
  await world.pass(60 * minute)
  // Fewer than 15 calls in 60 minutes means more than four minutes between them on average.
  expect(calls.mock.calls.filter(([path]) => path === paths.sync).length).toBeLessThan(15)

  outage.lasts = false
  await world.pass(6 * minute)
  const shown = phone.page!.show('DbMenstruation')
  await world.pass(0)
  const { shared } = (await shown)[0]!
  expect(shared).toMatchObject({ id: expect.any(Number), content: expect.stringContaining('早饭') })
  const stored = core.server.database.sql.get`SELECT content FROM rows WHERE kind = 'DbMenstruation'`
  // The phone's record has a number as its id by now, but the stored content still says null
  // there.
  expect(JSON.parse(String(stored!.content))).toMatchObject({ ...shared, id: null })
  phone.throwAway()
})
