/*
 * Queues the photos of the child's album through the teller's files and returns one tag for each
 * calendar year in which a photo was taken. The tags are derived from the photo times, so the two
 * agree.
 */
import { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { at } from './days.ts'
import { newId } from './ids.ts'
import type { Teller } from './records.ts'

/** Every ten days a photo goes into the child's album. Answers the tags of its years. */
export function fillAlbum({ chance, files, family }: Teller): DbTags[] {
  const { mother, father, baby, babyDays } = family
  // With 430 days this gives 43 photos, from 2 to 422 days ago, at 10:00.
  const times = Array.from({ length: Math.floor(babyDays / 10) }, (_, index) => at(index * 10 + 2, 600))
  for (const time of times) {
    const scene = chance.pick(['baby', 'balloons', 'blocks', 'cat', 'lake', 'park', 'sea', 'snow'] as const)
    files.photo(chance.pick([mother, father]), baby, time, scene, 'photo')
  }
  const years = new Set(times.map((time) => `${time.slice(0, 4)}年`))
  const home = { calendarUuid: baby.uuid, calendarId: baby.id, userId: mother.userId, updatedAt: at(400, 0) }
  return [...years].map((name) => DbTags.of({ ...home, uuid: newId(), name, tagType: [DbTagType.photoYearTag] }))
}
