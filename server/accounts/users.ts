/*
 * Keeps each user as one JSON record beside his account, and gives it out whole or cut down to
 * what anyone may know. A change runs from changeUser, which notes the user in the feed and moves
 * updated_at, to writeUser, which stores the record and reports its files. The membership card is
 * worked out anew on the way out and dropped on the way in.
 */
import { makePrivateCalendar } from '../calendars/of-user.ts'
import { ownCard, publicCard, type Savings } from '../community/growth/levels.ts'
import { noteFiles } from '../files/file-names.ts'
import { fromEpoch, laterThan } from '../time.ts'
import type { Server } from '../server.ts'
import { newUuid } from '../world.ts'

/** What the phones know of a user. `attribute` is JSON text. */
interface UserRecord extends Savings {
  user_id: number
  user_name: string | null
  avatar: string | null
  attribute: string
  updated_at: string
  free_level: number
  /** Follows from what he has saved, and isn't stored. */
  membership_card?: object
  [key: string]: unknown
}

/**
 * Undefined only when there is no such row: a closed account keeps its own, with is_delete set in
 * the record.
 */
export function userWithId({ database: { sql } }: Server, id: number): UserRecord | undefined {
  const user = sql.get`SELECT record FROM users WHERE id = ${id}`
  return user && withCard(JSON.parse(String(user.record)))
}

const withCard = (user: UserRecord): UserRecord => ({ ...user, membership_card: ownCard(user) })

/**
 * Gives 0 for an unknown account, which is what lets findOrMakeUser go on to make one.
 */
export const userIdOf = ({ database: { sql } }: Server, account: string) =>
  Number(sql.get`SELECT id FROM users WHERE account = ${account}`?.id ?? 0)

/** An unknown account is a new one. `account` says by which road: "phone:13800138000". */
export const findOrMakeUser = (server: Server, account: string) =>
  userIdOf(server, account) || makeUser(server, account)

function makeUser(server: Server, account: string) {
  // The record holds its own id, which only the insert gives, so an empty one stands in until
  // writeUser replaces it.
  const { lastInsertRowid } = server.database.sql
    .run`INSERT INTO users (account, record) VALUES (${account}, '{}')`
  const id = Number(lastInsertRowid)
  writeUser(server, newRecord(server, id))
  makePrivateCalendar(server, id)
  return id
}

/**
 * The merge is shallow: an `attribute` among the changes replaces the whole text, as deleteAccount
 * wants. The changes must not hold another user_id, since writeUser picks the row by it.
 */
export function changeUser(server: Server, id: number, changes: Record<string, unknown>): UserRecord {
  const user = userWithId(server, id)!
  server.feed.noteUser(id)
  return writeUser(server, { ...user, ...changes, updated_at: laterThan(user.updated_at, fromEpoch(server.world.now())) })
}

/** Keeps the keys that aren't named, such as those that only the server sets. */
export function changeUserAttribute(server: Server, id: number, changes: Record<string, unknown>) {
  // With {"city":"A","cover":"B"} stored, the change {city: "C"} leaves {"city":"C","cover":"B"}.
  const attribute = JSON.parse(userWithId(server, id)!.attribute)
  return changeUser(server, id, { attribute: JSON.stringify({ ...attribute, ...changes }) })
}

function writeUser(server: Server, { membership_card: _, ...user }: UserRecord) {
  const { sql } = server.database
  const record = JSON.stringify(user)
  // The old record has to be read before the UPDATE overwrites it, as noteFiles gets both texts.
  noteFiles(server, 'DbUser', String(sql.get`SELECT record FROM users WHERE id = ${user.user_id}`!.record), record)
  sql.run`UPDATE users SET record = ${record} WHERE id = ${user.user_id}`
  return withCard(user as UserRecord)
}

function newRecord({ world }: Server, id: number): UserRecord {
  const now = fromEpoch(world.now())
  return {
    id,
    user_id: id,
    uuid: newUuid(world),
    created_at: now,
    updated_at: now,
    is_delete: false,
    is_sync: true,
    calendar_id: 0,
    user_name: null,
    avatar: null,
    attribute: '{}',
    badge_tags: [],
    ...nothingSaved,
  }
}

/**
 * Serves new records and closed accounts alike, so a field added here both starts and ends at its
 * value.
 */
export const nothingSaved = { free_level: 1, free_points: 0, experience_points: 0, virtual_currency: 0 }

/**
 * A list of what may go out: a new field of the record stays private until it is named here.
 */
const publicFields = [
  'id',
  'user_id',
  'uuid',
  'created_at',
  'updated_at',
  'is_delete',
  'is_sync',
  'user_name',
  'avatar',
  'free_level',
]
/**
 * The date of birth isn't among them, though users can set it.
 */
const publicAttributes = [
  'introduction',
  'city',
  'gender',
  'cover',
  'isOfficial',
  'officialTag',
  'avatar_frame',
  'comment_bubble',
  'comment_background',
  'visitorCount',
]

/** What anyone may know of a user. */
export const publicRecord = (user: UserRecord) => ({
  ...pick(user, publicFields),
  membership_card: publicCard(user),
  attribute: JSON.stringify(pick(JSON.parse(user.attribute), publicAttributes)),
})

/** Each of them once, as anyone may know them. */
export const publicUsers = ({ database: { sql } }: Server, ids: Iterable<number>) =>
  sql.all`SELECT record FROM json_each(${JSON.stringify([...new Set(ids)])}) JOIN users ON users.id = value ORDER BY key`.map(
    ({ record }) => publicRecord(JSON.parse(String(record))),
  )

/**
 * Tests for the key, not the value: an avatar of null is kept, while a key that is absent stays
 * absent.
 */
function pick(from: Record<string, unknown>, keys: string[]) {
  const picked: Record<string, unknown> = {}
  for (const key of keys) if (key in from) picked[key] = from[key]
  return picked
}
