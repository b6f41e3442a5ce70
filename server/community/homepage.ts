import { changeUserAttribute, publicUsers, userWithId } from '../accounts/users.ts'
import { heartsAtOnce } from '../limits.ts'
import { tellOfHearts, tellOfVisit } from '../messages/tell.ts'
import { refuseUnless } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import { fromEpoch } from '../time.ts'
import { type Page, startOf } from './page.ts'

/** As many as stand in the strip on a homepage. */
const latestVisitors = 5
/** More than a page of a tall phone. */
const visitorRows = 30

/** Notes the visit, and says who came last. */
export function visitHomepage(author: Author, ownerId: number) {
  const { server, userId } = author
  refuseUnless(isThere(server, ownerId), '这位用户已注销')
  const { sql } = server.database
  const now = fromEpoch(server.world.now())
  if (ownerId !== userId)
    sql.run`INSERT INTO visits (owner_id, visitor_id, visit_count, created_at, updated_at)
      VALUES (${ownerId}, ${userId}, 1, ${now}, ${now}) ON CONFLICT (owner_id, visitor_id) DO UPDATE
      SET id = (SELECT max(id) + 1 FROM visits), visit_count = visit_count + 1, updated_at = ${now}`
  tellOfVisit(author, ownerId)
  const latest = sql.all`SELECT visitor_id FROM visits WHERE owner_id = ${ownerId} ORDER BY id DESC LIMIT ${latestVisitors}`
  return { has_more: false, users: visitorsIn(server, latest), data: [] }
}

/** Who came last stands first. */
export function listVisitors({ server }: Author, { channel_id = 0, ...page }: Page & { channel_id?: number }) {
  const data = server.database.sql.all`SELECT id, visit_count, created_at, visitor_id, updated_at FROM visits
    WHERE owner_id = ${channel_id} AND id < ${startOf(page)} ORDER BY id DESC LIMIT ${visitorRows}`
  return { has_more: data.length === visitorRows, users: visitorsIn(server, data), data }
}

const visitorsIn = (server: Server, visits: Record<string, unknown>[]) =>
  publicUsers(server, visits.map(({ visitor_id }) => Number(visitor_id)))

interface Handful {
  /** How many hearts. */
  last_id?: unknown
  /** The same when it is told again; older phones tell it once. */
  uuid?: unknown
}

const received = { posts: [], users: [] }

/** What makes no sense is passed over. */
export function giveHearts(author: Author, ownerId: number, { last_id: hearts, uuid }: Handful) {
  const { server } = author
  const isSane = Number.isInteger(hearts) && Number(hearts) > 0 && Number(hearts) <= heartsAtOnce
  if (!isSane || !isThere(server, ownerId) || isCounted(author, uuid)) return received
  server.tries.count('handfuls', { one: author.userId })
  const { visitorCount = 0 } = JSON.parse(userWithId(server, ownerId)!.attribute)
  changeUserAttribute(server, ownerId, { visitorCount: visitorCount + Number(hearts) })
  tellOfHearts(author, ownerId)
  return received
}

/** From now on it is. */
const isCounted = ({ server: { database: { sql } }, userId }: Author, uuid: unknown) =>
  Number.isSafeInteger(uuid) &&
  !sql.run`INSERT OR IGNORE INTO handfuls (user_id, uuid) VALUES (${userId}, ${Number(uuid)})`.changes

/** Whether others see him there: he has said something, or looked at somebody's homepage. */
export const isPublic = ({ database: { sql } }: Server, userId: number) =>
  !!sql.get`SELECT 1 FROM posts WHERE user_id = ${userId} UNION ALL SELECT 1 FROM comments WHERE user_id = ${userId}
    UNION ALL SELECT 1 FROM visits WHERE visitor_id = ${userId}`

const isThere = (server: Server, userId: number) => userWithId(server, userId)?.is_delete === false
