import { setImmediate } from 'node:timers/promises'
import { daysWithoutUse } from '../limits.ts'
import { traceOf } from '../refusal.ts'
import type { Server } from '../server.ts'
import { commit } from '../sync/feed.ts'
import { fromStored } from '../sync/rows.ts'
import { saveRow } from '../sync/save-row.ts'
import { fileTable } from '../sync/streams.ts'
import { revise } from '../sync/versions.ts'
import { sleep } from '../world.ts'
import { filesShownBy, noteFiles } from './file-names.ts'
import { type FileKey, deleteFile } from './file-parts.ts'

const day = 86_400_000

/** Looks now and every day for files that can go, until it is cancelled. */
export function followUnusedFiles(server: Server) {
  let cancel = () => {}
  const look = () => {
    cancel = server.world.after(day, look)
    dropSoon(server)
  }
  look()
  return () => cancel()
}

/** The user has gone, and so do his files, but for those that others' records show. */
export function giveUpFilesOf(server: Server, userId: number) {
  const { sql } = server.database
  sql.run`INSERT OR REPLACE INTO files_let_go (user_id, number, since)
    SELECT user_id, number, 0 FROM file_versions WHERE user_id = ${userId}`
  dropSoon(server)
}

/** The user has deleted a post or a comment: his files that it showed go, but for those that something else shows. */
export function giveUpFilesIn(server: Server, userId: number, content: string) {
  const shown = [...filesShownBy('PostModel', content)].map((name) => name.split('-').map(Number))
  if (!shown.length) return
  noteFiles(server, 'PostModel', content)
  for (const [ownerId, number] of shown)
    if (ownerId === userId)
      server.database.sql.run`UPDATE files_let_go SET since = 0 WHERE user_id = ${userId} AND number = ${number!}`
  dropSoon(server)
}

const aboutToDrop = new WeakSet<Server>()
const lastDrops = new WeakMap<Server, Promise<void>>()

/** Once for all that goes together, or while the last drop goes on. */
function dropSoon(server: Server) {
  if (aboutToDrop.has(server)) return
  aboutToDrop.add(server)
  const last = lastDrops.get(server) ?? sleep(server.world, 0)
  const drop = () => {
    aboutToDrop.delete(server)
    return dropUnusedFiles(server)
  }
  lastDrops.set(server, last.then(drop))
}

async function dropUnusedFiles(server: Server) {
  try {
    await dropDueFiles(server)
    server.database.emptyJournal()
  } catch (error) {
    server.world.log(`unused files failed: ${traceOf(error)}`)
  }
}

/**
 * Files that rows have ceased to show wait for some weeks: a phone that was offline may show them again. One that no
 * row has ever shown stays: its row is still to come, perhaps from a draft.
 */
async function dropDueFiles(server: Server) {
  const latest = server.world.now() - daysWithoutUse * day
  for (let due = dueFiles(server, latest); due.length; due = dueFiles(server, latest)) {
    const unused = await withoutShown(server, due.flatMap(({ user_id, number, isThere }) => (isThere ? `${user_id}-${number}` : [])))
    for (const { user_id, number } of due) {
      const key = { userId: Number(user_id), number: Number(number) }
      const isUnused = () => isStillLetGo(server, key, latest) && unused.has(`${user_id}-${number}`)
      await setImmediate()
      await server.database.lightly(() => commit(server, 0, () => (isUnused() ? drop(server, key) : undefined)))
    }
  }
}

/** Rows can name millions, also such as never came. */
const filesAtOnce = 20_000

const dueFiles = ({ database: { sql } }: Server, latest: number) =>
  sql.all`SELECT user_id, number, coalesce(whole, arriving) IS NOT NULL AS isThere FROM files_let_go
    LEFT JOIN file_versions USING (user_id, number) WHERE since <= ${latest} ORDER BY since LIMIT ${filesAtOnce}`

/** Rows of which each may have a million letters. */
const portion = 10

/** Reads every text of every row, and serves others meanwhile. */
async function withoutShown({ database: { sql } }: Server, names: string[]) {
  const left = new Set(names)
  if (!left.size) return left
  const note = (kind: string, content: unknown) => filesShownBy(kind, String(content)).forEach((name) => left.delete(name))
  for (const { record } of sql.all`SELECT record FROM users WHERE record LIKE '%upload%'`) note('DbUser', record)
  const ends = sql.all`SELECT max(id) AS id FROM rows
    UNION ALL SELECT max(id) FROM posts UNION ALL SELECT max(id) FROM comments`
  const last = Math.max(...ends.map(({ id }) => Number(id)))
  for (let id = 0; id <= last; id += portion) {
    const end = id + portion - 1
    const rows = sql.all`SELECT kind, content FROM rows WHERE id BETWEEN ${id} AND ${end} AND content LIKE '%upload%'
      UNION ALL SELECT 'PostModel', content FROM posts WHERE id BETWEEN ${id} AND ${end} AND content LIKE '%upload%'
      UNION ALL SELECT 'Postcomments', content FROM comments WHERE id BETWEEN ${id} AND ${end} AND content LIKE '%upload%'`
    for (const { kind, content } of rows) {
      note(String(kind), content)
      await setImmediate()
    }
    await setImmediate()
  }
  return left
}

/** False when a row has shown it since; it is noted again when that one lets it go. */
const isStillLetGo = ({ database: { sql } }: Server, { userId, number }: FileKey, latest: number) =>
  sql.run`DELETE FROM files_let_go
    WHERE user_id = ${userId} AND number = ${number} AND since <= ${latest}`.changes === 1

/** Phones learn that it is gone: whoever chooses the same photo again sends it anew. The promise is kept when all of it is. */
function drop(server: Server, key: FileKey) {
  const gone = deleteFile(server, key)
  const records = server.database.sql.all`SELECT * FROM rows WHERE kind = ${fileTable}
    AND content ->> 'unique_number' = ${key.number} AND content ->> 'user_id' = ${key.userId}`
  for (const record of records.map(fromStored))
    saveRow(server, { ...record, version: revise(record.version, { is_delete: true }) })
  return gone
}
