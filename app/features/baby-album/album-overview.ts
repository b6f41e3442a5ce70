/*
 * Reads the text and the cover for four cards: what is recent, images, videos and photo tags. The
 * cards are read side by side from the same calendar, and a card without a picture simply has no
 * cover. The first three count the album's own files, while the tag card looks among the
 * calendar's other pictures, too.
 */
import { add, compareTimes, now } from '#app/base/time.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoFileType } from '#app/data/file/file-kinds.ts'
import { tagsOfType } from '#app/data/tag/calendar-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { albumOf, picturesOf } from './album-files.ts'

/** One of the cards above the years. */
export interface Summary {
  text: string
  cover?: DbFileInfo
}

/**
 * The order here is the order of the cards. When one of the reads fails, the whole overview fails.
 */
export const readOverview = (calendar: DbAppsCalendar): Promise<Summary[]> =>
  Promise.all([recentOnes(calendar), allImages(calendar), allVideos(calendar), photoTags(calendar)])

const ofKind = (calendar: DbAppsCalendar, fileType: DbFileInfoFileType) => albumOf(calendar).where({ fileType })

async function recentOnes(calendar: DbAppsCalendar) {
  const monthAgo = add(now(), { days: -30 })
  const countRecent = (kind: DbFileInfoFileType) => ofKind(calendar, kind).where(({ createdAt }) => createdAt.above(monthAgo)).count()
  const [images, videos] = await Promise.all([countRecent(DbFileInfoFileType.image), countRecent(DbFileInfoFileType.video)])
  // The thirty days limit the counts but not the cover, so a quiet album shows 0 and 0 beside its
  // latest picture.
  return { text: `共 ${images} 张照片 共 ${videos} 视频`, cover: await albumOf(calendar).sort('-updatedAt').first() }
}

async function allImages(calendar: DbAppsCalendar) {
  const images = ofKind(calendar, DbFileInfoFileType.image)
  return { text: `共 ${await images.count()} 个照片`, cover: await images.sort('updatedAt').first() }
}

async function allVideos(calendar: DbAppsCalendar) {
  const videos = ofKind(calendar, DbFileInfoFileType.video)
  return { text: `共 ${await videos.count()} 个视频`, cover: await videos.sort('updatedAt').first() }
}

async function photoTags(calendar: DbAppsCalendar) {
  const tags = tagsOfType(calendar.uuid, DbTagType.photo)
  // Tags are ordered by their own last change; one without a time is compared as an empty text.
  const [latest] = tags.toSorted((one, other) => compareTimes(other.updatedAt ?? '', one.updatedAt ?? ''))
  // Without any tag this stays undefined, and the card says 0 and has no cover.
  const carrying = latest && picturesOf(calendar).where(({ keywords }) => keywords.has(latest.name))
  return { text: `共 ${tags.length} 个标签`, cover: await carrying?.sort('-updatedAt').first() }
}
