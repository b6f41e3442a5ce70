/*
 * Writes EXIF notes into a tiny JPEG made in memory and checks which date and place photoDetails
 * takes from it.
 */
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { photoDetails } from './photo-details.ts'

// Latitude is degrees, minutes and seconds: 39 + 54/60 + 0 gives 39.9, while 91 and 500 lie beyond
// 90 and lose the place.
test.each([
  ['2024:03:05 08:09:10', '39/1 54/1 0/1', { createDateSecond: expect.any(Number), latitude: 39.9, longitude: 116 }],
  ['0001:01:01 00:00:00', '91/1 0/1 0/1', {}],
  ['9999:12:31 23:59:59', '500/1 0/1 0/1', {}],
])('of a photo from %s at %s only what can be is taken', async (DateTimeOriginal, GPSLatitude, details) => {
  const place = { GPSLatitude, GPSLatitudeRef: 'N', GPSLongitude: '116/1 0/1 0/1', GPSLongitudeRef: 'E' }
  const picture = sharp({ create: { width: 3, height: 2, channels: 3, background: 'red' } })
  const photo = await picture.withExif({ IFD2: { DateTimeOriginal }, IFD3: place }).jpeg().toBuffer()
  expect(await photoDetails(new File([new Uint8Array(photo)], 'a.jpg'))).toEqual(details)
})
