import { fromEpoch } from '../time.ts'
import type { Server } from '../server.ts'
import type { Version } from '../sync/versions.ts'
import { newUuid, randomBelow, type World } from '../world.ts'

/** Gives a row that the server makes, or that a phone hasn't saved yet, what every row has. */
export function complete(world: World, row: Record<string, unknown>): Version {
  const now = fromEpoch(world.now())
  const uuid = Number(row.uuid) || newUuid(world)
  const times = { created_at: row.created_at ?? now, updated_at: String(row.updated_at ?? now) }
  return { is_delete: false, storage_mode: 'cloud', ...row, ...times, uuid }
}

/** Eight digits: too many to be found by trying. */
export const newInviteCode = (world: World) => String(10_000_000 + randomBelow(world, 90_000_000))

export const newPrivateCalendar = ({ world }: Server, userId: number) =>
  complete(world, {
    user_id: userId,
    role_name: '我的日历',
    style: 'privateCalendar',
    is_can_delete: false,
    is_shared: false,
    shared_count: 1,
    invite_code: newInviteCode(world),
    avatar: null,
    cover: null,
    attribute: '{}',
  })

export const newMembership = ({ world }: Server, userId: number, calendarUuid: number, isShared: boolean) =>
  complete(world, { user_id: userId, calendar_uuid: calendarUuid, is_shared: isShared, settingds: '{}' })

/** Who may stand beside a child on its birthday photos; the family chooses whom it shows. */
export const newRelations = ({ user_id, uuid }: Version) =>
  ['妈妈', '爸爸', '外婆'].map((name) => ({
    user_id,
    calendar_uuid: uuid,
    name,
    tag_type: ['birthdayRecord'],
    sort: 0,
    attribute: '{}',
  }))
