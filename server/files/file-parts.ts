import { limits } from '#protocol/names.ts'
import type { Step } from '../chores.ts'
import { roomForTexts, slicesOfUser } from '../limits.ts'
import { refuseUnless } from '../refusal.ts'
import type { Server } from '../server.ts'
import { newUuid } from '../world.ts'

/** Files lie in the database, in slices: so they share its transactions, and no name becomes a path. */
const partLength = limits.slice
const mostParts = 2048

export interface FileKey {
  userId: number
  number: number
}

const name = /^(\d{1,15})-(\d{1,15})$/

/** "<user id>-<unique number>", as files are named everywhere. */
export function readFileName(text: string): FileKey | undefined {
  const [, userId, number] = name.exec(text) ?? []
  return userId ? { userId: Number(userId), number: Number(number) } : undefined
}

/**
 * Slices never change: a film of any length is whole as soon as its version is named so. Those of versions that are named
 * no longer go one after the other.
 */
interface Versions {
  whole: number | null
  arriving: number | null
}

const versionsOf = ({ database: { sql } }: Server, { userId, number }: FileKey) =>
  (sql.get`SELECT whole, arriving FROM file_versions WHERE user_id = ${userId} AND number = ${number}` ??
    { whole: null, arriving: null }) as unknown as Versions

/** The promise is kept when nothing of other versions is left. */
function setVersions(server: Server, { userId, number }: FileKey, { whole, arriving }: Versions) {
  server.database.sql.run`INSERT OR REPLACE INTO file_versions (user_id, number, whole, arriving)
    VALUES (${userId}, ${number}, ${whole}, ${arriving})`
  return server.chores.begin(server, 'eraseSlices', userId, number)
}

/** One of them: it may have a megabyte. */
export const eraseSlices: Step = ({ database: { sql } }, { userId, targetId: number }) => {
  const { changes } = sql.run`DELETE FROM file_parts WHERE rowid = (SELECT file_parts.rowid FROM file_parts
    LEFT JOIN file_versions USING (user_id, number)
    WHERE user_id = ${userId} AND number = ${number} AND version IS NOT whole AND version IS NOT arriving LIMIT 1)`
  if (changes) return 0
  sql.run`DELETE FROM file_versions WHERE user_id = ${userId} AND number = ${number} AND whole IS NULL AND arriving IS NULL`
  return undefined
}

/** Slices come in order; the first one begins anew. */
export function addSlice(server: Server, key: FileKey, start: number, bytes: Uint8Array) {
  const { database } = server
  const isPlace = start >= 0 && start % partLength === 0 && start < mostParts * partLength
  refuseUnless(isPlace && bytes.length <= partLength, '切片错误')
  refuseUnless(database.room > roomForTexts, '服务器空间不足，请稍后再试')
  const arriving = (start && versionsOf(server, key).arriving) || beginVersion(server, key)
  database.sql.run`INSERT OR REPLACE INTO file_parts (user_id, number, version, start, bytes)
    VALUES (${key.userId}, ${key.number}, ${arriving}, ${start}, ${bytes})`
}

function beginVersion(server: Server, key: FileKey) {
  const stored = server.database.sql.get`SELECT count(*) AS slices FROM file_parts WHERE user_id = ${key.userId}`
  refuseUnless(Number(stored!.slices) < slicesOfUser, '云端空间已满')
  const arriving = newUuid(server.world)
  void setVersions(server, key, { ...versionsOf(server, key), arriving })
  return arriving
}

/** What is still arriving isn't wanted any more. */
export const dropArriving = (server: Server, key: FileKey) =>
  void setVersions(server, key, { ...versionsOf(server, key), arriving: null })

/** Makes the slices that came the file, if they are all there. Whoever missed the answer may ask for it again. */
export function completeFile(server: Server, key: FileKey, size: number) {
  const { arriving } = versionsOf(server, key)
  if (!arriving && fileLength(server, key) === size) return
  refuseUnless(lengthOf(server, key, arriving) === size, '文件不完整，请重新上传')
  dropSmallPictures(server, key)
  void setVersions(server, key, { whole: arriving, arriving: null })
}

export function deleteFile(server: Server, key: FileKey) {
  dropSmallPictures(server, key)
  return setVersions(server, key, { whole: null, arriving: null })
}

const dropSmallPictures = ({ database: { sql } }: Server, { userId, number }: FileKey) =>
  sql.run`DELETE FROM small_pictures WHERE user_id = ${userId} AND number = ${number}`

export function saveFile(server: Server, key: FileKey, bytes: Uint8Array) {
  for (let start = 0; start < bytes.length || !start; start += partLength) {
    addSlice(server, key, start, bytes.subarray(start, start + partLength))
  }
  completeFile(server, key, bytes.length)
}

export const fileLength = (server: Server, key: FileKey) => lengthOf(server, key, versionsOf(server, key).whole)

function lengthOf({ database: { sql } }: Server, { userId, number }: FileKey, version: number | null) {
  const whole = sql.get`SELECT sum(length(bytes)) AS length FROM file_parts
    WHERE user_id = ${userId} AND number = ${number} AND version = ${version}`
  return whole?.length === null ? undefined : Number(whole!.length)
}

/** The bytes from `start` up to but without `end`, in pieces of at most so many. */
export function* readFile(server: Server, key: FileKey, start: number, end: number, most = partLength) {
  const { whole } = versionsOf(server, key)
  for (let at = start, length = 0; at < end; at += length) {
    const place = at % partLength
    length = Math.min(end - at, partLength - place, most)
    const piece = server.database.sql.get`SELECT substr(bytes, ${place + 1}, ${length}) AS bytes FROM file_parts
      WHERE user_id = ${key.userId} AND number = ${key.number} AND version = ${whole} AND start = ${at - place}`
    if (!piece) return
    yield piece.bytes as Uint8Array
  }
}
