/*
 * Opens the app in a browser page, loads the module there and hands it a HEIC photo, since the
 * re-encoding needs a browser's picture decoder.
 */
import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'

type Traces = typeof import('./without-traces.ts')

test('a photo that few phones can show goes to strangers as JPEG', async () => {
  const { page } = await openPhone(sources)
  const module = await loadModule<Traces>(page, '/app/platform/without-traces.ts')
  const photo = [...(await readFile('server/testing/photo.heic'))]
  const cleaned = await module.evaluate(async ({ withoutTraces }, photo) => {
    // The File has no type, so the new type differs and ".HEIC" gives way to ".jpg".
    const { name, type, size } = await withoutTraces(new File([new Uint8Array(photo)], 'IMG_7.HEIC'))
    return { name, type, isThere: size > 100 }
  }, photo)
  expect(cleaned).toEqual({ name: 'IMG_7.jpg', type: 'image/jpeg', isThere: true })
})
