import { parseTime, toEpoch } from '#app/base/time.ts'

/** When and where a photo was taken, as far as the camera noted it. */
export async function photoDetails(photo: File) {
  const { default: exif } = await import('exifreader')
  const { exif: camera, gps } = await exif.load(photo, { expanded: true })
  const taken = parseTime(camera?.DateTimeOriginal?.description.replace(/^(\d+):(\d+):/, '$1-$2-'))
  return {
    ...(taken && { createDateSecond: Math.floor(toEpoch(taken) / 1000) }),
    ...(gps && { latitude: gps.Latitude, longitude: gps.Longitude }),
  }
}
