import { tagNamed } from '#app/data/tag/calendar-tags.ts'
import { DbTags } from '#app/data/tag/db-tags.ts'
import { DbTagType } from '#app/data/tag/tag-keys.ts'
import { otherList } from '#app/services/tasks/task-lists.ts'

/** The list as it is to be stored, unless the calendar has it. A tag that records carry becomes a list besides. */
export function otherListIfMissing(place: Pick<DbTags, 'calendarUuid' | 'calendarId' | 'userId'>): DbTags[] {
  const types = [DbTagType.task, DbTagType.systemType]
  const known = tagNamed(place.calendarUuid, otherList)
  if (known && types.every((type) => known.hasType(type))) return []
  const list = known ?? DbTags.of({ ...place, name: otherList, sort: 0, icon: '60054' })
  list.addTagTypes(types)
  return [list]
}
