import { debugLog } from '#app/base/log.ts'
import { dbTags, DbTags } from '#app/data/tag/db-tags.ts'
import { syncError } from '#app/data/tag/sync-error.ts'
import { UserProvider } from '../http/user-provider.ts'

/** A tag whose name is taken at the server becomes that one; whatever else was refused waits for its user. */
export async function resolveRefusal(table: string, localId: number) {
  if (table !== DbTags.typeName) return
  try {
    const tag = await dbTags.get(localId)
    if (tag) await syncError(tag, fetchTag)
  } catch (error) {
    debugLog(`The refused tag ${localId} is still on its own`, { error, tag: 'sync' })
  }
}

const fetchTag = async (tag: DbTags) => (await UserProvider.instance.getTagDetail(tag)).shouldBind(DbTags, 'tag')
