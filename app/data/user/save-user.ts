import type { SaveOptions } from '#app/store/row.ts'
import { dbUsers, type DbUser } from './db-user.ts'

export const dbUserGetByUserId = (userId: number) => dbUsers.where({ userId }).first()

/** Each user has one row: a new object replaces the stored version. */
export const dbUserSave = (user: DbUser, options?: SaveOptions) => user.save(options)

/** Stores the server's version, unless it is here already, and answers the user's one live object. */
export async function updateUser(user: DbUser): Promise<DbUser> {
  const stored = await dbUserGetByUserId(user.userId)
  if (stored?.updatedAt && stored.updatedAt === user.updatedAt) return stored
  await dbUserSave(user, { isSync: false })
  return (await dbUserGetByUserId(user.userId))!
}
