import { staticFile } from '#app/base/environment.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { toNetworkAddress } from '#app/data/file/file-reference.ts'
import { tagsOfType } from '#app/data/tag/calendar-tags.ts'
import type { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { TagServices } from '#app/services/tags/tag-services.ts'

const placeholder = () => staticFile('birthday/birthday-baby.png')

/** Who is on the birthday photos, in the order of the tabs. */
export const relationsOf = ({ uuid }: DbAppsCalendar) =>
  tagsOfType(uuid, DbTagType.birthdayRecord).toSorted(
    (one, other) => (other.sort ?? 0) - (one.sort ?? 0) || one.getCreated().localeCompare(other.getCreated()),
  )

/** The calendar may know the name already, as the label of records or as a relation that isn't shown. */
export async function addRelation(calendar: DbAppsCalendar, name: string) {
  const tag = await TagServices.getCalendarInstance({ calendar }).addTag(name, DbTagType.birthdayRecord)
  tag.setDisplayed()
  tag.setBackground(tag.getBackground() ?? placeholder())
  await tag.save()
  return tag
}

/** What stands where a photo is missing. */
export const backgroundOf = (tag: DbTags) => toNetworkAddress(tag.getBackground() || placeholder())
