import { writeJson } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { cacheDel, cacheNow } from '#app/store/db-cache.ts'
import { draftNamed } from '#app/store/db-drafts.ts'

const key = 'recordDrafts'

/** What was being written on the pages of records, by their uuids. */
type Earlier = Record<string, { edit?: object; note?: string }>

/** An earlier version of the app kept it all in one setting: now each becomes a draft. */
export async function carryDrafts() {
  const earlier = Object.entries(cacheNow<Earlier>(key) ?? {})
  if (!earlier.length) return
  const carry = (name: string, entered?: unknown) => {
    const draft = draftNamed(name)
    return entered && !draft.value && draft.keep(writeJson(entered))
  }
  try {
    await Promise.all(earlier.flatMap(([uuid, { edit, note }]) => [carry(`record ${uuid}`, edit), carry(`note ${uuid}`, note)]))
    await cacheDel(key)
  } catch (error) {
    debugLog('Half-written texts stay where they were', { error, tag: 'draft' })
  }
}
