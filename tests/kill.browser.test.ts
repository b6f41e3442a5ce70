/*
 * A file written to the browser's private file system must still be there after the phone is
 * killed and opened again, which other tests with a kill rely on.
 */
import { expect, test } from 'vitest'
import { openPhone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'

test('a killed phone opens again with what was on its disk', async () => {
  const system = await startSystem()
  const phone = await openPhone(system, { alone: true })
  await phone.page.evaluate(async () => {
    const file = await (await navigator.storage.getDirectory()).getFileHandle('kept', { create: true })
    const writer = await file.createWritable()
    await writer.write('hi')
    // A writable file stream puts its content into the file only on closing, so without this the
    // file would stay empty.
    await writer.close()
  })
  await phone.kill()
  await phone.open()
  const text = phone.page.evaluate(async () =>
    (await (await (await navigator.storage.getDirectory()).getFileHandle('kept')).getFile()).text())
  expect(await text).toBe('hi')
})
