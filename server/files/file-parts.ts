import { limits } from '#protocol/names.ts'
import { roomForTexts, slicesOfUser } from '../limits.ts'
import { refuseUnless } from '../refusal.ts'
import type { Server } from '../server.ts'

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

const [ARRIVING, COMPLETE] = [1, 0]

/** Slices come in order; the first one begins anew. */
export function addSlice(server: Server, { userId, number }: FileKey, start: number, bytes: Uint8Array) {
  const { database } = server
  const { sql } = database
  const isPlace = start >= 0 && start % partLength === 0 && start < mostParts * partLength
  refuseUnless(isPlace && bytes.length <= partLength, '切片错误')
  refuseUnless(database.room > roomForTexts, '服务器空间不足，请稍后再试')
  if (start === 0) {
    dropSlices(server, { userId, number })
    const stored = sql.get`SELECT count(*) AS slices FROM file_parts WHERE user_id = ${userId}`
    refuseUnless(Number(stored!.slices) < slicesOfUser, '云端空间已满')
  }
  sql.run`INSERT OR REPLACE INTO file_parts (user_id, number, arriving, start, bytes)
    VALUES (${userId}, ${number}, ${ARRIVING}, ${start}, ${bytes})`
}

/** Those of a file that is still arriving. */
export const dropSlices = ({ database: { sql } }: Server, { userId, number }: FileKey) =>
  sql.run`DELETE FROM file_parts WHERE user_id = ${userId} AND number = ${number} AND arriving = ${ARRIVING}`

/** Makes the slices that came the file, if they are all there. Whoever missed the answer may ask for it again. */
export function completeFile(server: Server, key: FileKey, size: number) {
  const { sql } = server.database
  const { userId, number } = key
  if (lengthOf(server, key, ARRIVING) === undefined && fileLength(server, key) === size) return
  refuseUnless(lengthOf(server, key, ARRIVING) === size, '文件不完整，请重新上传')
  sql.run`DELETE FROM file_parts WHERE user_id = ${userId} AND number = ${number} AND arriving = ${COMPLETE}`
  sql.run`UPDATE file_parts SET arriving = ${COMPLETE} WHERE user_id = ${userId} AND number = ${number}`
}

export const deleteFile = ({ database: { sql } }: Server, { userId, number }: FileKey) =>
  sql.run`DELETE FROM file_parts WHERE user_id = ${userId} AND number = ${number}`

export function saveFile(server: Server, key: FileKey, bytes: Uint8Array) {
  for (let start = 0; start < bytes.length || !start; start += partLength) {
    addSlice(server, key, start, bytes.subarray(start, start + partLength))
  }
  completeFile(server, key, bytes.length)
}

export const fileLength = (server: Server, key: FileKey) => lengthOf(server, key, COMPLETE)

function lengthOf({ database: { sql } }: Server, { userId, number }: FileKey, arriving: number) {
  const whole = sql.get`SELECT sum(length(bytes)) AS length FROM file_parts
    WHERE user_id = ${userId} AND number = ${number} AND arriving = ${arriving}`
  return whole?.length === null ? undefined : Number(whole!.length)
}

/** The bytes from `start` up to but without `end`, part by part. */
export function* readFile(
  { database: { sql } }: Server,
  { userId, number }: FileKey,
  start: number,
  end: number,
) {
  for (let at = start - (start % partLength); at < end; at += partLength) {
    const part = sql.get`SELECT bytes FROM file_parts
      WHERE user_id = ${userId} AND number = ${number} AND arriving = ${COMPLETE} AND start = ${at}`
    if (!part) return
    yield (part.bytes as Uint8Array).subarray(Math.max(start - at, 0), end - at)
  }
}
