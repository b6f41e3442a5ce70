import { expect, test } from 'vitest'
import { openPhone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'

test('the app opens, and opens again without network', async () => {
  const system = await startSystem()
  const phone = await openPhone(system)
  await phone.page.evaluate(() => navigator.serviceWorker.ready)
  await phone.goOffline()
  await phone.open()
  await phone.page.getByRole('heading', { name: '叶叶手记' }).waitFor()
  expect(await phone.page.evaluate(() => navigator.onLine)).toBe(false)
})
