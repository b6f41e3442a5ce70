import { compareTimes, dayEnd, dayFrom, dayStart, millisecondsBetween, partsOf, today, type WallTime } from '#app/base/time.ts'
import { albumPhotos } from '#app/data/file/album-photos.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'

/** Newest first, like all that is made of photos here. */
export type PhotoGroup =
  /** What was taken on one occasion each. */
  | { type: 'all'; photos: DbFileInfo[][] }
  /** The latter are of this calendar day in earlier years. */
  | { type: 'screenshot' | 'timeComparison'; photos: DbFileInfo[] }

/** However many photos the phone holds, a year is sorted at once. */
const mostPhotos = 300
const earlierYears = 5
const screenshotName = /screenshot|screen_shot|capture/i

/** Both ends belong to the range; with so many minutes between two photos another event begins. */
export async function analyzePhoto(from: WallTime, to: WallTime, validTime: number): Promise<PhotoGroup[]> {
  const photos = await photosBetween(from, to).limit(mostPhotos).find()
  const { screenshots = [], others = [] } = Object.groupBy(photos, (photo) => (isScreenshot(photo) ? 'screenshots' : 'others'))
  const sameDay = await sameDayInEarlierYears(partsOf(photos[0]?.createDateTime ?? today()).year)
  const groups: PhotoGroup[] = [
    { type: 'screenshot', photos: screenshots },
    { type: 'timeComparison', photos: sameDay },
    { type: 'all', photos: analyzeEventGroups(others, { validTime }) },
  ]
  return groups.filter((group) => group.photos.length > 0)
}

/** Those of one second in the library's order. */
const photosBetween = (from: WallTime, to: WallTime) =>
  albumPhotos()
    .where(({ createDateTime }) => createDateTime.between(from, to))
    .sort('-createDateTime', 'localId')

const isScreenshot = ({ fileName = '' }: DbFileInfo) => screenshotName.test(fileName)

async function sameDayInEarlierYears(year: number) {
  const { month, day } = partsOf(today())
  const days = Array.from({ length: earlierYears + 1 }, (_, past) => dayFrom(year - past, month, day))
  const found = await Promise.all(days.map((day) => photosBetween(dayStart(day), dayEnd(day)).find()))
  const photos = found.flat()
  const isOfEarlierYears = photos.some((photo) => timeOf(photo) < dayFrom(year))
  return isOfEarlierYears && photos.length > 1 ? photos : []
}

/**
 * Photos of one event follow each other within so many minutes, or were taken at one place; an event may last for hours.
 * The newest photo and event come first, in whatever order the photos are given.
 */
export function analyzeEventGroups(photos: readonly DbFileInfo[], { validTime = 30 } = {}): DbFileInfo[][] {
  const events: DbFileInfo[][] = []
  for (const photo of photos.toSorted((one, other) => compareTimes(timeOf(other), timeOf(one)))) {
    const event = events.at(-1)
    if (event && belongTogether(photo, event.at(-1)!, validTime)) event.push(photo)
    else events.push([photo])
  }
  return events
}

const timeOf = ({ createDateTime = '' }: DbFileInfo) => createDateTime

const belongTogether = (earlier: DbFileInfo, later: DbFileInfo, validTime: number) =>
  Math.trunc(millisecondsBetween(timeOf(earlier), timeOf(later)) / 60_000) <= validTime || metresBetween(earlier, later) <= 100

const earthRadius = 6_371_000
const toRadians = (degrees: number) => (degrees * Math.PI) / 180

/** Not a number where a place isn't known, and so never near. */
function metresBetween({ latitude = NaN, longitude = NaN }: DbFileInfo, other: DbFileInfo) {
  const [from, to] = [toRadians(latitude), toRadians(other.latitude ?? NaN)]
  const east = toRadians((other.longitude ?? NaN) - longitude)
  const chord = Math.sin((to - from) / 2) ** 2 + Math.cos(from) * Math.cos(to) * Math.sin(east / 2) ** 2
  return 2 * Math.atan2(Math.sqrt(chord), Math.sqrt(1 - chord)) * earthRadius
}
