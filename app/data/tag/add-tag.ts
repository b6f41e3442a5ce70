/*
 * Makes sure a calendar has one undeleted tag per name, when a tag is asked for or in a sweep over
 * all calendars. Both procedures read tags newest change first and leave the joining to mergeTags,
 * which keeps the first one unless a default page is among them. mergeTags doesn't store the kept
 * tag, so each procedure does that with putChanged.
 */
import { putChanged } from '#app/data/record/put-changed.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { dbTags, DbTags } from './db-tags.ts'
import { mergeTags } from './merge-tags.ts'

interface Wanted {
  calendarUuid: number
  calendarId: number
  userId: number
  name: string
  types: readonly string[]
  icon?: string
}

/** The calendar's one tag of this name, found or made, with these types among its types. */
const findOrAddTag = defineProcedure('findOrAddTag', (tx, { types, ...wanted }: Wanted) => {
  const { calendarUuid, name, icon } = wanted
  const found = tx.find(dbTags.where({ calendarUuid, name, isDelete: false }).sort('-updatedAt'))
  // Nothing is written when one tag already has all the types, so asking again doesn't mark it
  // changed.
  if (found.length === 1 && types.every((type) => found[0]!.hasType(type))) return found[0]!.localId
  const tag = found.length ? mergeTags(tx, found) : DbTags.of(wanted)
  tag.addTagTypes(types)
  tag.icon = icon ?? tag.icon
  return putChanged(tx, tag)
})

export const addTag = async (wanted: Wanted): Promise<DbTags> => (await dbTags.get(await findOrAddTag(wanted)))!

/** Leaves each calendar one tag of each name. */
export const checkDuplicateTags = defineProcedure('checkDuplicateTags', (tx, _: void) => {
  const tags = tx.find(dbTags.where({ isDelete: false }).sort('-updatedAt'))
  // A calendarUuid contains no space, so the first space ends it, and names with spaces can't make
  // two calendars share a key.
  const names = Map.groupBy(tags, ({ calendarUuid, name }) => `${calendarUuid} ${name}`)
  for (const same of names.values()) if (same.length > 1) putChanged(tx, mergeTags(tx, same))
})
