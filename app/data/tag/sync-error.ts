import type { JsonMap } from '#app/base/json.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { dbTags, DbTags } from './db-tags.ts'

interface Refused {
  localId: number
  /** The time of the version that was sent. */
  updatedAt?: string
  serverTag: JsonMap
}

/** An edit made since the upload stays and goes up under the server's ids. */
const adoptServerTag = defineProcedure('adoptServerTag', (tx, { localId, updatedAt, serverTag }: Refused) => {
  const tag = tx.get(dbTags, localId)
  if (!tag) return
  const { remoteId, uuid, ...theirs } = DbTags.fromJson(serverTag)
  Object.assign(tag, { remoteId, uuid, isError: false, error: undefined, isPermanentSync: false })
  if (tag.updatedAt === updatedAt) {
    const { attribute, sort, hot, isDelete, tagType, tagSupport, createdAt, icon } = theirs
    Object.assign(tag, { attribute, sort, hot, isDelete, tagType, tagSupport, createdAt, icon })
    Object.assign(tag, { updatedAt: theirs.updatedAt, isSync: true })
  }
  tx.put(tag)
})

/** When the server already has a tag of that name, this phone's tag becomes the server's. */
export async function syncError(tag: DbTags, getTagDetail: (tag: DbTags) => Promise<DbTags | undefined>) {
  if (tag.error !== 'tag exists') return
  const { localId, updatedAt } = tag
  const serverTag = await getTagDetail(tag)
  if (serverTag) await adoptServerTag({ localId, updatedAt, serverTag: serverTag.toJson() }, { silent: true })
}
