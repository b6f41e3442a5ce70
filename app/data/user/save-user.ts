import { now } from '#app/base/time.ts'
import { isInStep, isNews, joinVersions } from '#app/data/record/join-versions.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { createRow, valuesOf, type RowValues } from '#app/store/row-values.ts'
import type { SaveOptions } from '#app/store/row.ts'
import { DbUser, dbUsers } from './db-user.ts'

export const dbUserGetByUserId = (userId: number) => dbUsers.where({ userId }).first()

/** Stands in for an author of whom nothing is known. It is never saved: its number is that of a real user. */
export const getAnonymousUser = () => DbUser.of({ userId: 1, userName: '小星豆', createdAt: now() })

/** Each user has one row: a new object replaces the stored version. */
export const dbUserSave = (user: DbUser, options?: SaveOptions) => user.save(options)

/** What the user has changed here and the server doesn't have yet is joined with what it sends. */
const takeUser = defineProcedure('takeUser', (tx, values: RowValues) => {
  const theirs = createRow(dbUsers, values)
  const mine = tx.first(dbUsers.where({ userId: theirs.userId }))
  if (!mine) return tx.add(dbUsers, values)
  if (!isNews(mine, theirs)) return mine.localId
  theirs.takeLocal(mine)
  const joined = isInStep(mine) ? theirs : joinVersions(mine, theirs)
  if (joined === theirs) theirs.copyItem(mine)
  return tx.put(joined)
})

/** Stores the server's version and answers the user's one live object. */
export async function updateUser(user: DbUser): Promise<DbUser> {
  user.isSync = true
  return (await dbUsers.get(await takeUser(valuesOf(dbUsers, user))))!
}
