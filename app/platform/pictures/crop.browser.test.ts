/*
 * Crops pictures made in memory with the images module inside a browser page and measures the
 * results with sharp. Bytes travel to the page and back as plain arrays of numbers.
 */
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'
import type { Cut } from './image-work.ts'

type Images = typeof import('../images.ts')

const plain = (background: string) => sharp({ create: { width: 60, height: 40, channels: 3, background } })

async function crop(picture: Buffer, type: string, cut: Cut) {
  const { page } = await openPhone(sources)
  const module = await loadModule<Images>(page, '/app/platform/images.ts')
  const cropped = await module.evaluate(
    async ({ images }, { bytes, type, cut }) => {
      const result = await images.crop(new Blob([new Uint8Array(bytes)], { type }), cut)
      return [...new Uint8Array(await result.arrayBuffer())]
    },
    { bytes: [...picture], type, cut },
  )
  return Buffer.from(cropped)
}

test('a photo is cut as it is seen, however the camera was held, and turns clockwise', async () => {
  const blue = await plain('blue').resize(30, 40).png().toBuffer()
  // Orientation 6 asks viewers to turn the stored picture clockwise by 90 degrees, which brings
  // its blue right half to the bottom.
  const photo = plain('red').composite([{ input: blue, gravity: 'east' }]).withMetadata({ orientation: 6 })
  // Upright it is 40 wide, 60 high, and red above.
  const cropped = await crop(await photo.jpeg().toBuffer(), 'image/jpeg', { x: 20, y: 30, width: 30, height: 20, angle: 90 })
  const { data, info } = await sharp(cropped).raw().toBuffer({ resolveWithObject: true })
  expect(info).toMatchObject({ width: 30, height: 20 })
  // A row is 30 pixels of 3 bytes, so 0 to 2 are its first pixel and 87 to 89 its last. Another
  // quarter turn has moved the blue from below to the left.
  const [left, right] = [data.subarray(0, 3), data.subarray(87, 90)]
  // JPEG changes colours a little, so 255 can't be expected.
  expect(left[2]).toBeGreaterThan(200)
  expect(right[0]).toBeGreaterThan(200)
})

test('a moving picture keeps its frames and their times', async () => {
  const frames = await Promise.all(['red', 'green', 'blue'].map((colour) => plain(colour).png().toBuffer()))
  // Three different delays would reveal frames that were swapped or given one common time.
  const film = await sharp(frames, { join: { animated: true } }).gif({ delay: [50, 200, 100], loop: 0 }).toBuffer()
  const cropped = await crop(film, 'image/gif', { x: 30, y: 20, width: 20, height: 20, angle: 10 })
  const { format, pages, delay, loop, width } = await sharp(cropped, { animated: true }).metadata()
  expect({ format, pages, delay, loop, width }).toEqual({ format: 'gif', pages: 3, delay: [50, 200, 100], loop: 0, width: 20 })
})
