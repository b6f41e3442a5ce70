/*
 * Lets two pages, each with its own instance of the module, write a secret at the same moment
 * while no key is stored yet, then reads both secrets through one instance. After that it opens
 * the underlying stores directly to see what was really kept.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'

type Storage = typeof import('./protected-storage.ts')
type KeyValues = typeof import('./key-values.ts')

test('secrets of two threads that start at once are readable for both, and the disk holds none', async () => {
  const phone = await openPhone(sources)
  const load = (page: Page) => loadModule<Storage>(page, '/app/platform/protected-storage.ts')
  const threads = await Promise.all([phone.page, await phone.openPage()].map(load))
  // Both writes must run together: one after the other, the second page would simply find the
  // first one's key.
  await Promise.all(threads.map((thread, i) =>
    thread.evaluate(({ protectedStorage }, i) => protectedStorage.write(`secret ${i}`, `session ${i}`), i)))
  const read = ({ protectedStorage }: Storage) =>
    Promise.all([protectedStorage.read('secret 0'), protectedStorage.read('secret 1')])
  await phone.open()
  expect(await (await load(phone.page)).evaluate(read)).toEqual(['session 0', 'session 1'])

  const disk = await loadModule<KeyValues>(phone.page, '/app/platform/key-values.ts')
  // These store names and the entry `key` must match those in protected-storage.ts.
  const found = await disk.evaluate(async ({ openKeyValues }) => {
    const key = (await openKeyValues('protected-key').get('key')) as CryptoKey
    const { data } = (await openKeyValues('protected').get('secret 0')) as { data: ArrayBuffer }
    return { isExtractable: key.extractable, text: new TextDecoder().decode(data) }
  })
  expect(found.isExtractable).toBe(false)
  expect(found.text).not.toContain('session')
})
