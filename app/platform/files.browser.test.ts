/*
 * Checks that a written file becomes visible to a second page, and that a write cut off by killing
 * the phone leaves the earlier content in place.
 */
import { expect, test } from 'vitest'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'

type FilesModule = typeof import('./files.ts')

const path = 'Nimbra/Photo/88-57.jpg'

test('a file stands whole for every thread, also after a death in the middle of writing', async () => {
  const phone = await openPhone(sources, { alone: true })
  const load = async (page = phone.page) => loadModule<FilesModule>(page, '/app/platform/files.ts')
  const [writer, other] = [await load(), await load(await phone.openPage())]
  await writer.evaluate(({ files }, path) => files.write(path, new TextEncoder().encode('one')), path)
  await expect.poll(() => other.evaluate(({ files }, path) => files.has(path), path)).toBe(true)

  await writer.evaluate(({ files }, path) => {
    const start = new TextEncoder().encode('half a ph')
    // Hands out nine bytes and never closes, so a write that reads this stream can't finish.
    const stream = () => new ReadableStream({ start: (control) => control.enqueue(start) })
    // Not awaited, since it would never end. The blob itself isn't empty, so it passes the check
    // for empty files.
    void files.write(path, Object.assign(new Blob([start]), { stream }))
    return new Promise((done) => setTimeout(done, 200))
  }, path)
  await phone.kill()
  await phone.open()
  const reborn = await load()
  const found = await reborn.evaluate(async ({ files }, path) => {
    // The new page knows no sizes until the index is loaded.
    await files.open()
    return { size: files.size(path), text: await (await files.read(path))?.text() }
  }, path)
  expect(found).toEqual({ size: 3, text: 'one' })
})
