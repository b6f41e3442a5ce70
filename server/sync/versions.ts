import { hash } from 'node:crypto'
import { isDeepStrictEqual } from 'node:util'
import { justAfter, type WallTime } from '../time.ts'

/** A row as phones write it. */
export interface Version {
  updated_at: WallTime
  [key: string]: unknown
}

export interface Standing {
  version: Version
  /** The time that the phone gave it; the server's own changes make `updated_at` later, not this. */
  editedAt: WallTime
  /** What the phone sent then, in short; nothing when the server made the row. */
  edit?: string
}

/**
 * Says which version of a row stands, whole: the one sent, or the very one that stood.
 *
 * - A later edit beats an earlier one. Phones date an edit after the version it was made from, however wrong
 *   their clock, so an edit always beats what it was made from.
 * - An edit beats whatever the server itself changed meanwhile.
 * - An edit that comes again changes nothing; nor does a save that edits nothing, however late.
 * - Of two edits with the very same time the one that comes last stands.
 *
 * Phones fetch a row when its `updated_at` differs from theirs, so what stands anew always has a new one.
 */
export function settle(standing: Standing | undefined, sent: Version): Version {
  if (!standing) return sent
  const { version, editedAt, edit } = standing
  const isRepeated = sent.updated_at === editedAt && version.updated_at > editedAt && edit === inShort(sent)
  if (sent.updated_at < editedAt || isRepeated || sameContent(version, sent)) return version
  return sent.updated_at > version.updated_at ? sent : { ...sent, updated_at: justAfter(version.updated_at) }
}

/** The version with the server's own changes; if they change nothing, the very same one. */
export function revise(version: Version, changes: Record<string, unknown>): Version {
  const differs = ([key, value]: [string, unknown]) => !isDeepStrictEqual(version[key] ?? null, value ?? null)
  const changed = Object.entries(changes).some(differs)
  return changed ? { ...version, ...changes, updated_at: justAfter(version.updated_at) } : version
}

const sameContent = (one: Version, other: Version) => isDeepStrictEqual(contentOf(one), contentOf(other))

/** What says how a row travelled, not what someone wrote. */
const travelKeys = new Set([
  'updated_at',
  'id',
  'local_id',
  'calendar_id',
  'is_sync',
  'is_permanent_sync',
  'error',
])

/** What the assistant makes of a record, and how far it is with that: nobody wrote it. */
const analysisKeys = ['GptAnalyzeResults', 'request_action', 'accounting_expense', 'accounting_income', 'sharedQuantity', 'found']

/** Tells edits apart. */
export function inShort(version: Version) {
  const { attribute = '{}', ...content } = contentOf(version)
  const written = Object.entries({ ...content, attribute: withoutAnalysis(attribute) })
  return hash('sha256', JSON.stringify(written.sort()), 'base64url')
}

function withoutAnalysis(attribute: unknown) {
  try {
    const written = Object.entries(JSON.parse(String(attribute)))
    return Object.fromEntries(written.filter(([key]) => !analysisKeys.includes(key)))
  } catch {
    return attribute
  }
}

const contentOf = (version: Version) =>
  Object.fromEntries(Object.entries(version).filter(([key, value]) => value != null && !travelKeys.has(key)))
