import { isHidden } from '../assistant/entries.ts'
import { fromEpoch, isWallTime } from '../time.ts'
import { Refusal, refuseUnless } from '../refusal.ts'
import type { Author, Server } from '../server.ts'
import { claim } from './claims.ts'
import type { Row } from './rows.ts'
import { saveRow } from './save-row.ts'
import { isTooLong } from './sent-rows.ts'
import { inShort, revise, settle, type Version } from './versions.ts'

/** Rows that a phone stores without a save have no time: any edit is later. */
const never = '1970-01-01 00:00:00.000000'

/** No clock is so wrong. An edit dated with the last time that can be written could never be followed by another one. */
const century = 100 * 365 * 86_400_000

export interface Accepted extends Row {
  /** Others had changed the row since the version from which the phone made its own: that one isn't stored. */
  isNews?: boolean
  /** How it was, unless it is new. */
  before?: Version
}

/** Takes a row that a phone sends and gives the one that stands. */
export function acceptRow(author: Author, kind: string, { known_at: knownAt, ...row }: Version): Accepted {
  const sent: Version = { ...row, updated_at: row.updated_at ?? never }
  refuseUnless(Number.isSafeInteger(sent.uuid) && Number(sent.uuid) > 0, '缺少编号')
  const latest = fromEpoch(author.server.world.now() + century)
  refuseUnless(isWallTime(sent.updated_at) && sent.updated_at < latest, '修改时间格式错误')
  refuseUnless(!isTooLong(kind, sent), '内容过长')
  const { place, stored, fixed, save = saveRow } = claim(author, kind, sent)
  if (stored && isHidden(sent)) return stored
  if (stored && knownAt && stored.version.updated_at > String(knownAt)) return { ...stored, isNews: true }
  const whole = { ...sent, ...fixed }
  const standing = settle(stored, whole)
  if (stored && standing === stored.version) return { ...stored, before: stored.version }
  const version = revise({ ...sent, updated_at: standing.updated_at }, fixed)
  if (kind === 'DbTags') checkName(author.server, place.calendarId, stored?.id ?? 0, version)
  const { calendarId, ownerId } = place
  const known = { id: stored?.id ?? 0, kind, uuid: Number(sent.uuid), calendarId, ownerId }
  const edited = { editedAt: sent.updated_at, edit: inShort(whole) }
  return { ...save(author.server, { ...known, ...edited, version }), before: stored?.version }
}

/** Phones know this text and take over the tag that has the name. */
function checkName(
  { database: { sql } }: Server,
  calendarId: number,
  id: number,
  { name, is_delete }: Version,
) {
  if (is_delete) return
  const other = sql.get`SELECT 1 FROM rows WHERE kind = 'DbTags' AND calendar_id = ${calendarId}
    AND content ->> 'name' = ${String(name)} AND id <> ${id} AND NOT content ->> 'is_delete'`
  if (other) throw new Refusal('tag exists')
}
