import { add, now, parseTime, toEpoch, type WallTime } from '#app/base/time.ts'

/** When and where a photo was taken, as far as the camera noted it, and knew it itself. */
export async function photoDetails(photo: File) {
  const { default: exif } = await import('exifreader')
  const { exif: camera, gps } = await exif.load(photo, { expanded: true })
  const taken = parseTime(camera?.DateTimeOriginal?.description.replace(/^(\d+):(\d+):/, '$1-$2-'))
  return {
    ...(taken && isPossible(taken) && { createDateSecond: Math.floor(toEpoch(taken) / 1000) }),
    ...(isPlace(gps) && { latitude: gps.Latitude, longitude: gps.Longitude }),
  }
}

/** Since there are photos, and not tomorrow; in another time zone that may be today. */
const isPossible = (taken: WallTime) => taken > '1826' && taken < add(now(), { days: 1 })

/** Cameras that don't know where they are write 0 and 0. */
const isPlace = (gps?: { Latitude?: number; Longitude?: number }): gps is { Latitude: number; Longitude: number } => {
  const { Latitude: latitude = NaN, Longitude: longitude = NaN } = gps ?? {}
  return Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180 && (latitude !== 0 || longitude !== 0)
}
