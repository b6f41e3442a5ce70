/*
 * Runs whole files through withoutTraces and looks at the bytes that come back: the notes must be
 * gone, while pixels, orientation and the place of the film's data stay. Real and generated
 * pictures are read again with independent libraries; the film is put together by hand.
 */
import { readFile } from 'node:fs/promises'
import exif from 'exifreader'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { withoutTraces } from './without-traces.ts'

/**
 * The File gets no type, so the format has to be found from its first bytes.
 */
const clean = async (name: string, content: Uint8Array<ArrayBuffer>) =>
  Buffer.from(await (await withoutTraces(new File([content], name))).arrayBuffer())

test('a photo for strangers keeps each pixel and how it was held, but neither place nor time', async () => {
  const photo = await readFile('app/platform/testing/beach.jpg')
  // Without these notes in the original, their absence later would prove nothing.
  expect(exif.load(photo)).toMatchObject({ GPSLatitude: {}, DateTimeOriginal: {}, Orientation: { value: 6 } })
  // Whatever follows the end of the JPEG has to go as well.
  const cleaned = await clean('beach.jpg', Buffer.concat([photo, Buffer.from('a film with its place')]))
  const { exif: notes, gps } = exif.load(cleaned, { expanded: true })
  expect([Object.keys(notes!), notes!.Orientation!.value, gps]).toEqual([['Orientation'], 6, undefined])
  expect(cleaned.includes('place')).toBe(false)
  // Turning the picture by its orientation first makes a lost or changed orientation show up as
  // different pixels.
  const pixels = (picture: Buffer) => sharp(picture).autoOrient().raw().toBuffer()
  expect(await pixels(cleaned)).toEqual(await pixels(photo))
})

test.each(['png', 'webp'] as const)('a %s picture loses its notes, too', async (format) => {
  const picture = sharp({ create: { width: 3, height: 2, channels: 3, background: 'red' } })
  const noted = await picture.withExif({ IFD0: { Artist: 'Lin Xiao' } }).toFormat(format).toBuffer()
  expect(noted.includes('Lin Xiao')).toBe(true)
  const cleaned = await clean(`red.${format}`, new Uint8Array(noted))
  expect(cleaned.includes('Lin Xiao')).toBe(false)
  expect(await sharp(cleaned).raw().toBuffer()).toEqual(await sharp(noted).raw().toBuffer())
})

test('a film loses its notes, and its pictures stay where it looks for them', async () => {
  // A box is its length in four big-endian bytes, four bytes of kind, then the content. The length
  // counts the eight bytes of the head: "isom" makes a box of 12.
  const box = (kind: string, ...inside: (Buffer | string)[]) => {
    const content = Buffer.concat(inside.map((part) => Buffer.from(part)))
    const head = Buffer.alloc(8)
    head.writeUInt32BE(content.length + 8)
    head.write(kind, 4)
    return Buffer.concat([head, content])
  }
  const place = box('udta', box('©xyz', '+39.9+116.4/'))
  const film = Buffer.concat([box('ftyp', 'isom'), box('moov', box('trak', box('tkhd', 'size'), place), place), box('mdat', 'pictures')])
  const cleaned = await clean('beach.mp4', new Uint8Array(film))
  expect(cleaned.includes('116.4')).toBe(false)
  // A film refers to its data by position in the file, so removing bytes before "pictures" would
  // break it.
  expect([cleaned.length, cleaned.indexOf('pictures'), cleaned.includes('size')]).toEqual([film.length, film.indexOf('pictures'), true])
})
