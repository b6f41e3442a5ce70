import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'

type Library = typeof import('./photo-library.ts')

const buffer = await readFile('app/platform/testing/beach.jpg')
const beach = { name: 'IMG_1.jpg', mimeType: 'image/jpeg', buffer }

test('the user fills the library, and photos keep their time, place and turn', async () => {
  const { page } = await openPhone(sources)
  const library = await loadModule<Library>(page, '/app/platform/photo-library.ts')
  // The wait starts before the chooser opens, or its event could be missed. Neither promise is
  // awaited yet, because choosing ends only after the files are set.
  const chooser = page.waitForEvent('filechooser')
  const chosen = library.evaluate(({ photoLibrary }) => photoLibrary.chooseAccessible())
  // It shares the name IMG_1 with the photo and is expected to become its motion video, not an
  // asset of its own.
  const film = { name: 'IMG_1.MOV', mimeType: 'video/quicktime', buffer: Buffer.from('a film') }
  const broken = { name: 'broken.png', mimeType: 'image/png', buffer: Buffer.from('no picture') }
  await (await chooser).setFiles([beach, film, broken])
  await chosen

  const found = await library.evaluate(async ({ photoLibrary }) => {
    const assets = await photoLibrary.page(0, 90, { kinds: 1 })
    const beach = assets.find(({ title }) => title === 'IMG_1.jpg')!
    const small = await photoLibrary.thumbnail(beach.id, { width: 20, height: 20 })
    const [original, film] = [await photoLibrary.original(beach.id), await photoLibrary.motionVideo(beach.id)]
    const albums = await photoLibrary.albums()
    const parts = { small: small?.type, original: original?.name, film: await film?.text() }
    return { count: assets.length, beach, albums, ...parts }
  })
  // Two are the beach and the broken picture, which still counts as an image. The albums are asked
  // for all kinds and also hold two, so the film isn't counted. Files without a folder fall under
  // 'Pictures'.
  expect(found).toMatchObject({
    count: 2,
    beach: { type: 1, subtype: 8, width: 40, height: 60, latitude: 39.9, longitude: 116.4 },
    small: 'image/jpeg',
    original: 'IMG_1.jpg',
    film: 'a film',
    albums: [{ name: 'Recent', count: 2 }, { name: 'Pictures', count: 2 }],
  })
  // The photo's time is meant at +08:00, whatever the zone of the machine; assets keep seconds,
  // Date.parse gives milliseconds.
  expect(found.beach.createDateSecond).toBe(Date.parse('2024-03-05T08:09:10+08:00') / 1000)
})

test('a photo that the browser itself can\'t read has its size and its small picture', async () => {
  const { page } = await openPhone(sources)
  const library = await loadModule<Library>(page, '/app/platform/photo-library.ts')
  // Arguments to the page are serialised, so the bytes travel as a plain array of numbers and
  // become a file there.
  const bytes = [...(await readFile('server/testing/photo.heic'))]
  const found = await library.evaluate(async ({ photoLibrary }, bytes) => {
    const [photo] = await photoLibrary.standIn.add([new File([new Uint8Array(bytes)], 'a.heic', { type: 'image/heic' })])
    const small = await photoLibrary.thumbnail(photo!.id, { width: 32, height: 32 })
    // Decoding the thumbnail proves that the browser can read it. 64 by 48 put into a box of 32 by
    // 32 is 32 wide.
    const { width } = await createImageBitmap(small!)
    return [photo!.width, photo!.height, width]
  }, bytes)
  expect(found).toEqual([64, 48, 32])
})

test('who opens an empty library to the album finds photos to try it with', async () => {
  const { page } = await openPhone(sources)
  const library = await loadModule<Library>(page, '/app/platform/photo-library.ts')
  const found = await library.evaluate(async ({ photoLibrary }) => {
    const access = await photoLibrary.requestAll()
    const [newest] = await photoLibrary.page(0, 1)
    const small = await photoLibrary.thumbnail(newest!.id, { width: 20, height: 20 })
    return [access, await photoLibrary.isOpen(), small!.type]
  })
  expect(found).toEqual(['granted', true, 'image/jpeg'])
})

test('20,000 photos are read page by page, also after a restart', async () => {
  const phone = await openPhone(sources)
  const library = await loadModule<Library>(phone.page, '/app/platform/photo-library.ts')
  const size = await library.evaluate(async ({ photoLibrary }) => {
    const canvas = new OffscreenCanvas(800, 600)
    // A canvas without a context can't be turned into a blob in some browsers.
    canvas.getContext('2d')
    const picture = new File([await canvas.convertToBlob()], 'a.png', { type: 'image/png' })
    const [one] = await photoLibrary.standIn.add([picture])
    // Copies of one record with their own ids and times: the higher the number, the newer the
    // photo.
    const many = Array.from({ length: 20_000 }, (_, i) => ({ ...one!, id: `${i}`, createDateSecond: i }))
    await photoLibrary.standIn.put(many)
    return [one!.width, one!.height]
  })
  expect(size).toEqual([800, 600])
  // Opening the phone again loads the page afresh, so what is found next must have been stored.
  await phone.open()
  const restarted = await loadModule<Library>(phone.page, '/app/platform/photo-library.ts')
  const ids = await restarted.evaluate(async ({ photoLibrary }) => {
    const page = await photoLibrary.page(100, 150)
    return page.map(({ id }) => Number(id))
  })
  // Page 100 starts at index 15,000. The photo made from the file is the newest at index 0, then
  // come 19999, 19998 and so on, so index 15,000 holds id 5000 and the page ends at 4851.
  expect(ids).toEqual(Array.from({ length: 150 }, (_, i) => 5000 - i))
})
