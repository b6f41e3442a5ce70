import { isDeepStrictEqual } from 'node:util'
import { traceOf } from '../refusal.ts'
import type { Server } from '../server.ts'
import type { Row } from '../sync/rows.ts'
import { saveRow } from '../sync/save-row.ts'
import { revise, type Version } from '../sync/versions.ts'
import { followSums } from './entries.ts'
import type { Findings } from './reading/findings.ts'
import { readWords } from './reading/read-words.ts'
import { attributesOf, readRecord } from './record-text.ts'

/** What is said, written or photographed; "" comes from the earliest days. */
const readForms = ['', 'voice_record', 'voice_record_audio', 'voice_record_image', 'voice_record_video']

const nothing: Findings = { sums: [], sharedQuantity: [], keywords: [] }

/** Stores a record that somebody has written, with what its words say in numbers. */
export function saveRecord(server: Server, record: Row): Row {
  const saved = saveRow(server, record)
  const entries = followSums(server, saved, findIn(server, saved.version).sums)
  const idsOf = (name: string) => entries.filter(({ form }) => form === name).map(({ id }) => id)
  const found = Object.fromEntries(['accounting_expense', 'accounting_income'].map((form) => [form, idsOf(form)]))
  const version = withFound(saved.version, found)
  return version === saved.version ? saved : saveRow(server, { ...saved, version })
}

/** Words that can't be read say nothing; they are stored all the same. */
function findIn({ world }: Server, record: Version): Findings {
  try {
    return isRead(record) ? readWords(readRecord(record).say, dayOf(record)) : nothing
  } catch (error) {
    world.log(`reading a record failed: ${traceOf(error)}`)
    return nothing
  }
}

function isRead(record: Version) {
  const { is_delete, storage_mode = 'cloud', form_name } = record
  if (is_delete || storage_mode !== 'cloud' || !readForms.includes(String(form_name ?? ''))) return false
  const attributes = attributesOf(record)
  const isFollowUp = attributes && 'parent_id_index' in attributes
  return attributes && !isFollowUp
}

const dayOf = ({ event_date, created_at, updated_at }: Version) => String(event_date ?? created_at ?? updated_at).slice(0, 10)

/** Phones may send a record without what was found in it before. A deleted one stays as it was sent. */
function withFound(version: Version, found: Record<string, number[]>) {
  const attributes = attributesOf(version)
  if (version.is_delete || !attributes) return version
  const changes = Object.entries(found).filter(([key, ids]) => !isDeepStrictEqual(attributes[key] ?? [], ids))
  if (!changes.length) return version
  return revise(version, { attribute: JSON.stringify({ ...attributes, ...Object.fromEntries(changes) }) })
}
