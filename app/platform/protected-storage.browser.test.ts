import { expect, test } from 'vitest'
import { openModules } from './testing/modules.ts'

type Storage = typeof import('./protected-storage.ts')
type KeyValues = typeof import('./key-values.ts')

test('secrets of two threads that start at once are readable for both, and the disk holds none', async () => {
  const modules = await openModules()
  const load = () => modules.load<Storage>('/app/platform/protected-storage.ts')
  const threads = await Promise.all([load(), load()])
  await Promise.all(threads.map((thread, i) =>
    thread.evaluate(({ protectedStorage }, i) => protectedStorage.write(`secret ${i}`, `session ${i}`), i)))
  const read = ({ protectedStorage }: Storage) =>
    Promise.all([protectedStorage.read('secret 0'), protectedStorage.read('secret 1')])
  expect(await (await load()).evaluate(read)).toEqual(['session 0', 'session 1'])

  const disk = await modules.load<KeyValues>('/app/platform/key-values.ts')
  const found = await disk.evaluate(async ({ openKeyValues }) => {
    const key = (await openKeyValues('protected-key').get('key')) as CryptoKey
    const { data } = (await openKeyValues('protected').get('secret 0')) as { data: ArrayBuffer }
    return { isExtractable: key.extractable, text: new TextDecoder().decode(data) }
  })
  expect(found.isExtractable).toBe(false)
  expect(found.text).not.toContain('session')
})
