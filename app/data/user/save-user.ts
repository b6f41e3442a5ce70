import type { SaveOptions } from '#app/store/row.ts'
import { dbUsers, type DbUser } from './db-user.ts'

export const dbUserGetByUserId = (userId: number) => dbUsers.where({ userId }).first()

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
