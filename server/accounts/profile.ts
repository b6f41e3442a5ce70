import { relativesOf } from '../calendars/members.ts'
import { isPublic } from '../community/homepage.ts'
import { longestAddress, strangersADay } from '../limits.ts'
import { refuseUnless } from '../refusal.ts'
import type { Author, Call } from '../server.ts'
import { type Connection, push } from '../socket/connection.ts'
import { setPushId } from './devices.ts'
import { changeUser, changeUserAttribute, publicRecord, publicUsers, userWithId } from './users.ts'

const nameLength = 50

/** An empty text leaves what there is. */
export function changeProfile({ server, userId, params: { avatar, user_name } }: Call) {
  const changes = { ...(user_name && { user_name: checkName(user_name) }), ...(avatar && { avatar: checkAvatar(avatar) }) }
  return changeUser(server, userId, changes)
}

/** They would turn round what others say beside the name, too. */
const turningSigns = /\p{Bidi_Control}/gu
/** The empty sign of braille counts as a letter everywhere else. */
const visible = /[^\s\p{Cc}\p{Default_Ignorable_Code_Point}\u2800]/u

function checkName(name: unknown) {
  const plain = typeof name === 'string' ? name.replace(turningSigns, '') : ''
  refuseUnless(visible.test(plain) && plain.length <= nameLength, '昵称应为 1 到 50 个字')
  return plain
}

/** One that can't be seen is none: refused, it would hold up all else that he says of himself. */
const nameOrNone = (name: unknown) => (visible.test(String(name ?? '')) ? checkName(name) : '')

function checkAvatar(avatar: unknown) {
  refuseUnless(typeof avatar === 'string' && avatar.length <= longestAddress, '头像格式错误')
  return avatar
}

const attributeChecks: Record<string, (value: unknown) => boolean> = {
  introduction: (value) => typeof value === 'string' && value.length <= 500,
  city: (value) => typeof value === 'string' && value.length <= 100,
  dateOfBirth: (value) => typeof value === 'string' && /^\d{4}-\d\d-\d\d.{0,20}$/.test(value),
  gender: (value) => value === 0 || value === 1,
}

export interface RecordChange {
  schema: string
  data: string
  attribute?: Record<string, unknown> | null
  change_field_names?: string[] | null
}

/** Of the sent record only what is named as changed counts, and only what is the user's to change. */
export function changeOwnRecord(
  { server, userId }: Author,
  { schema, data, attribute, change_field_names }: RecordChange,
) {
  const sent = JSON.parse(data) as Record<string, unknown>
  refuseUnless(schema === 'DbUser' && Number(sent.user_id ?? userId) === userId, '只能修改自己的资料')
  for (const name of new Set(change_field_names)) {
    if (name === 'user_name') changeUser(server, userId, { user_name: nameOrNone(sent.user_name) })
    if (name === 'avatar') changeUser(server, userId, { avatar: checkAvatar(sent.avatar ?? '') })
  }
  if (attribute) changeUserAttribute(server, userId, checkAttribute(attribute))
  return userWithId(server, userId)
}

export interface GuideProfile {
  user_name?: string
  attribute?: string
}

/** From the first guide, whose attribute text may hold more than the user's own keys. */
export function changeFromGuide({ server, userId }: Author, sent: GuideProfile) {
  const user_name = nameOrNone(sent.user_name)
  if (user_name) changeUser(server, userId, { user_name })
  const attribute = Object.entries(JSON.parse(sent.attribute || '{}')).filter(
    ([key]) => Object.hasOwn(attributeChecks, key),
  )
  changeUserAttribute(server, userId, checkAttribute(Object.fromEntries(attribute)))
  return userWithId(server, userId)
}

function checkAttribute(attribute: Record<string, unknown>) {
  for (const [key, value] of Object.entries(attribute))
    refuseUnless(Object.hasOwn(attributeChecks, key) && attributeChecks[key]!(value), '资料格式错误')
  const { dateOfBirth } = attribute
  // Phones know it to the second, and would take a fraction for another date.
  return dateOfBirth ? { ...attribute, dateOfBirth: String(dateOfBirth).slice(0, 19) } : attribute
}

/** His own phones learn everything of a user, his relatives' what anyone may know. */
export function pushUsers(connection: Connection, ids: number[]) {
  const { server, userId } = connection
  const isOwn = (id: number) => id === userId
  const relatives = relativesOf(server, userId)
  const users = ids
    .filter((id) => isOwn(id) || relatives.includes(id))
    .flatMap((id) => userWithId(server, id) ?? [])
  const DbUser = users.map((user) => (isOwn(user.user_id) ? user : publicRecord(user)))
  if (DbUser.length) push(connection, 'UpdateTableResponse', { data: { DbUser } })
}

export function changePushId({ server, device, params }: Call) {
  const { jpush_id = '' } = params
  refuseUnless(jpush_id.length <= longestAddress, '推送标识错误')
  setPushId(server, device, jpush_id)
  return { result: true }
}

const askedAtOnce = 200

/** Strangers beyond what is usual are left out. */
export function getUsers({ server, userId, params }: Call) {
  const ids = (params.userids ?? '')
    .split(',')
    .map(Number)
    .filter(Number.isSafeInteger)
    .slice(0, askedAtOnce)
  const known = [userId, ...relativesOf(server, userId)]
  const mayKnow = (id: number) =>
    known.includes(id) || isPublic(server, id) || server.tries.add(`strangers asked for by ${userId}`, 1) <= strangersADay
  return publicUsers(server, ids.filter(mayKnow))
}
