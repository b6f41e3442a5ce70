import type { JsonMap } from '#app/base/json.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import type { Transaction } from '#app/store/transaction.ts'
import { dbTags, DbTags } from './db-tags.ts'
import { mergeTags } from './merge-tags.ts'

interface FixedTags {
  calendarUuid: number
  calendarId: number
  userId: number
  tags: JsonMap[]
}

/** Gives the calendar the themes that the server has for everybody. What users made of theirs stays. */
export const syncDbFixedAllTags = defineProcedure('syncDbFixedAllTags', (tx, { tags, ...place }: FixedTags) => {
  for (const json of tags) takeFixedTag(tx, Object.assign(DbTags.fromJson(json), place))
})

function takeFixedTag(tx: Transaction, fixed: DbTags) {
  const { calendarUuid, name, uuid, tagType } = fixed
  const known = tx.find(dbTags.where({ calendarUuid, name, isDelete: false }).sort('-remoteId'))
  if (known.length) return joinFixedTag(tx, known, tagType ?? [])
  const isDeletedHere = tx.count(dbTags.where({ calendarUuid, uuid })) > 0
  if (!isDeletedHere) tx.put(Object.assign(fixed, { isSync: true }))
}

/** The server's own tag stays first: it has the uuid that all members know. */
function joinFixedTag(tx: Transaction, known: DbTags[], types: string[]) {
  const tag = mergeTags(tx, known)
  tag.addTagTypes(types)
  tx.put(tag)
}
