import { now } from '#app/base/time.ts'
import type { SaveOptions } from '#app/store/row.ts'
import { DbUser, dbUsers } from './db-user.ts'

export const dbUserGetByUserId = (userId: number) => dbUsers.where({ userId }).first()

/** Stands in for an author of whom nothing is known. It is never saved: its number is that of a real user. */
export const getAnonymousUser = () => DbUser.of({ userId: 1, userName: '小星豆', createdAt: now() })

/** Each user has one row: a new object replaces the stored version. */
export const dbUserSave = (user: DbUser, options?: SaveOptions) => user.save(options)

/**
 * Stores the server's version and answers the user's one live object. What the user has changed stays until the
 * server has it.
 */
export async function updateUser(user: DbUser): Promise<DbUser> {
  const stored = await dbUserGetByUserId(user.userId)
  const isKnown = stored?.updatedAt && stored.updatedAt === user.updatedAt
  if (stored && (isKnown || !stored.isSync)) return stored
  await dbUserSave(Object.assign(user, { isSync: true }), { isSync: false })
  return (await dbUserGetByUserId(user.userId))!
}
