import { getUserId, isLogin } from '#app/base/login.ts'
import { now } from '#app/base/time.ts'
import { isInStep, isNews, joinVersions } from '#app/data/record/join-versions.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { createRow, valuesOf, type RowValues } from '#app/store/row-values.ts'
import { DbUser, dbUsers } from './db-user.ts'

export const dbUserGetByUserId = (userId: number) => dbUsers.where({ userId }).first()

/** Stands in for an author of whom nothing is known. It is never saved: its number is that of a real user. */
export const getAnonymousUser = () => DbUser.of({ userId: 1, userName: '小星豆', isLocal: true, createdAt: now() })

interface Arrived {
  values: RowValues
  /** What anyone may know of a user says nothing of the rest. */
  isWhole: boolean
}

/** What the user has changed here and the server doesn't have yet is joined with what it sends to him. */
const takeUser = defineProcedure('takeUser', (tx, { values, isWhole }: Arrived) => {
  const theirs = createRow(dbUsers, values)
  const mine = tx.first(dbUsers.where({ userId: theirs.userId }))
  if (!mine) return tx.add(dbUsers, values)
  const isOlder = (theirs.updatedAt ?? '') < (mine.updatedAt ?? '')
  if (isInStep(mine) ? isOlder : !isWhole || !isNews(mine, theirs)) return mine.localId
  theirs.takeLocal(mine)
  const joined = isInStep(mine) ? theirs : joinVersions(mine, theirs)
  if (joined === theirs) theirs.copyItem(mine)
  return tx.put(joined)
})

/** Stores the server's version and answers the user's one live object. */
export async function updateUser(user: DbUser): Promise<DbUser> {
  user.isSync = true
  const isWhole = !isLogin() || user.userId === getUserId()
  return (await dbUsers.get(await takeUser({ values: valuesOf(dbUsers, user), isWhole })))!
}
