import { debugLog } from '#app/base/log.ts'
import { dbTags, DbTags } from '#app/data/tag/db-tags.ts'
import { syncError } from '#app/data/tag/sync-error.ts'
import { UserProvider } from '../http/user-provider.ts'
import { ofLoginUser } from './own-rows.ts'

/** What the server says of a tag whose name it already has. */
export const nameIsTaken = 'tag exists'

/** Tags whose names are taken at the server become those; whatever else was refused waits for its user. */
export async function resolveRefusals() {
  const refused = dbTags.where({ isError: true, error: nameIsTaken }, ...(await ofLoginUser(DbTags.typeName)))
  for (const tag of await refused.find()) {
    try {
      await syncError(tag, fetchTag)
    } catch (error) {
      debugLog(`The tag ${tag.name} is still on its own`, { error, tag: 'sync' })
    }
  }
}

const fetchTag = async (tag: DbTags) => (await UserProvider.instance.getTagDetail(tag)).shouldBind(DbTags, 'tag')
