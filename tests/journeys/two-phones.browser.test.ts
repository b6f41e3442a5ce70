/*
 * Two phones logged in with the same number must show each other's entries, live and after a time
 * offline. Both go through the guide and the login by hand, so the test covers the whole way from
 * a fresh start.
 */
import { expect, test } from 'vitest'
import { openPhone, type Phone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'
import { logIn, passGuide, press, publish } from './entrance.ts'

const mobile = '13800000001'
const isShown = (phone: Phone, text: string) => phone.page.getByText(text).first().waitFor()

test('an entry is on the other phone at once, and what was written without network follows', async () => {
  const system = await startSystem()
  const phones = [await openPhone(system), await openPhone(system)] as const
  for (const phone of phones) {
    await passGuide(phone)
    await logIn(phone, system, mobile)
  }
  const [one, other] = phones
  await publish(one, '宝宝会叫妈妈了')
  await isShown(one, '宝宝会叫妈妈了')
  // The clock starts once the writer's own page shows the entry, so the limit of 1000 ms covers
  // only the delay that the other phone has beyond that.
  const start = performance.now()
  await isShown(other, '宝宝会叫妈妈了')
  expect(performance.now() - start).toBeLessThan(1000)

  await one.goOffline()
  await one.page.getByRole('textbox').fill('今天没有信号')
  await press(one, '发送')
  // The entry has to show on the writer's phone while it is still offline.
  await isShown(one, '今天没有信号')
  await one.goOnline()
  await isShown(other, '今天没有信号')
})
