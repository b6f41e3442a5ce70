/*
 * Builds the album's years and months out of the calendar's year tags and its dated files. The
 * tags say which years exist, the files are then grouped by the month they were taken in, and a
 * full row is read for one cover a month. Year and month names serve as text and as keys at once,
 * so tags, keywords and groups must all be spelt alike.
 */
import { partsOf, type WallTime } from '#app/base/time.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { dbFileInfos, type DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoFileType, DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { tagsOfType } from '#app/data/tag/calendar-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { or } from '#app/store/condition.ts'
import { picturesOf } from './album-files.ts'

export interface AlbumMonth {
  /** 2024年3月 */
  name: string
  month: number
  /** What came last. */
  cover: DbFileInfo
  images: number
  videos: number
}

export interface AlbumYear {
  /** 2024年 */
  name: string
  /** The latest first. */
  months: AlbumMonth[]
}

/**
 * Importing names its year tags with this, too. With another spelling the tags already stored
 * would no longer match their months.
 */
export const yearName = (time: WallTime) => `${partsOf(time).year}年`
const monthName = (time: WallTime) => `${yearName(time)}${partsOf(time).month}月`

/** The years for which the calendar has a tag, as far as there are pictures of them. */
export async function readYears(calendar: DbAppsCalendar): Promise<AlbumYear[]> {
  const names = tagsOfType(calendar.uuid, DbTagType.photoYearTag).map(({ name }) => name).sort()
  const files = await findDated(calendar, names)
  // Groups keep the order of the files, which is by last change, so the first file of a group is
  // the month's cover.
  const months = [...Map.groupBy(files, ({ createDateTime }) => monthName(createDateTime!))]
  // The files carry just a few picked fields; whole rows are fetched for the covers alone and
  // matched to the months by position.
  const covers = await dbFileInfos.getMany(months.map(([, [newest]]) => newest!.localId))
  // A month is left out when the row of its cover is gone by now.
  const read = months.flatMap(([name, files], index) => covers[index] ? monthOf(name, covers[index], files) : [])
  // The sign after the digits is part of the prefix. Months are compared as numbers, since as text
  // 12 would come before 3.
  const ofYear = (year: string) => read.filter(({ name }) => name.startsWith(year)).sort((one, other) => other.month - one.month)
  return names.map((name) => ({ name, months: ofYear(name) })).filter(({ months }) => months.length)
}

function monthOf(name: string, cover: DbFileInfo, files: readonly Pick<DbFileInfo, 'fileType'>[]): AlbumMonth {
  const videos = files.filter(({ fileType }) => fileType === DbFileInfoFileType.video).length
  return { name, month: partsOf(cover.createDateTime!).month, cover, images: files.length - videos, videos }
}

/** The latest first. What lies outside the album belongs to a month when the server has given it the month's name. */
async function findDated(calendar: DbAppsCalendar, years: readonly string[]) {
  const { photo } = DbFileInfoSourceType
  const found = await picturesOf(calendar)
    .where(({ createDateTime }) => createDateTime.above('0'))
    .where(({ sourceType, keywords }) => or(sourceType.is(photo), ...years.map((year) => keywords.hasStart(year))))
    .sort('-updatedAt')
    .pick('localId', 'createDateTime', 'fileType', 'sourceType', 'keywords')
  // The query's prefix is too wide: a keyword such as 2024年会.jpg begins with 2024年 as well.
  // Outside the album the exact name of the file's own month is asked for.
  return found.filter(({ sourceType, keywords, createDateTime }) => sourceType === photo || keywords.includes(monthName(createDateTime!)))
}
