import type { JsonMap } from '#app/base/json.ts'
import { DbAttributes } from '#app/data/record/db-attributes.ts'
import { joinVersions } from '#app/data/record/join-versions.ts'
import { putChanged } from '#app/data/record/put-changed.ts'
import { defineProcedure } from '#app/store/procedure.ts'
import { dbTags, DbTags } from './db-tags.ts'
import { refilePage } from './refile-page.ts'

interface Refused {
  localId: number
  /** The time of the version that was sent. */
  updatedAt?: string
  serverTag: JsonMap
}

/** An edit made since the upload is joined with the server's tag and goes up under its ids. Records follow to the page that it has then. */
const adoptServerTag = defineProcedure('adoptServerTag', (tx, { localId, updatedAt, serverTag }: Refused) => {
  const tag = tx.get(dbTags, localId)
  if (!tag) return
  const theirs = DbTags.fromJson(serverTag)
  const { calendarUuid, tagType: uses = [], icon } = tag
  const own = { ...tag.attrMap }
  const [from, to] = [tag.getPageUuid(), theirs.getPageUuid()]
  const { remoteId, uuid } = theirs
  Object.assign(tag, { remoteId, uuid, isError: false, error: undefined, isPermanentSync: false })
  if (tag.updatedAt === updatedAt || joinVersions(tag, theirs) === theirs) takeVersion(tag, theirs)
  else if (to) tag.setAttr(DbAttributes.pageParentId, to)
  tx.put(tag)
  // What one phone made a list or a topic and another a label is both.
  const { attribute } = tag
  tag.takeMissing(own)
  if (from && !to) tag.setAttr(DbAttributes.pageParentId, from)
  for (const page of [from, to]) refilePage(tx, { calendarUuid, from: page, to: tag.getPageUuid() })
  if (tag.attribute === attribute && uses.every((type) => tag.hasType(type))) return
  tag.addTagTypes(uses)
  tag.icon ||= icon
  putChanged(tx, tag)
})

function takeVersion(tag: DbTags, theirs: DbTags) {
  const { userId, attribute, sort, hot, isDelete, tagType, tagSupport, createdAt, updatedAt, icon } = theirs
  Object.assign(tag, { userId, attribute, sort, hot, isDelete, tagType, tagSupport, createdAt, updatedAt, icon, isSync: true })
}

/** When the server already has a tag of that name, this phone's tag becomes the server's. */
export async function syncError(tag: DbTags, getTagDetail: (tag: DbTags) => Promise<DbTags | undefined>) {
  if (tag.error !== 'tag exists') return
  const { localId, updatedAt } = tag
  const serverTag = await getTagDetail(tag)
  if (serverTag) await adoptServerTag({ localId, updatedAt, serverTag: serverTag.toJson() }, { silent: true })
}
