/*
 * Sends the record types of a shipped file, which is read anew for each request, and the newest
 * time among them for the phone to send back.
 */
import { readFileSync } from 'node:fs'
import type { Call } from '../server.ts'

interface RecordType {
  updated_at: string | null
  form_name: string
  name: string
  /** JSON */
  options: string
}

/** Only what is newer than the time that the phone got with the last answer. */
export function getRecordTypes({ server, params }: Call) {
  const all = readShipped(server.catalogueFile)
  const known = params.app_all_last_update_time ?? ''
  // Times are compared as text, with a missing one as the earliest.
  const newest = all
    .map(({ updated_at }) => updated_at ?? '')
    .toSorted()
    .at(-1)
  // Types without a time go out only in a first, full answer.
  const apps = known ? all.filter(({ updated_at }) => (updated_at ?? '') > known) : all
  return { apps, app_all_last_update_time: newest || known }
}

export function readShipped(file: string): RecordType[] {
  try {
    return JSON.parse(readFileSync(file, 'utf8')).apps
  } catch (error) {
    // A missing file means no types; a broken one still throws.
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return []
    throw error
  }
}
