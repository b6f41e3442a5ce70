import { writeJson } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { addUserId } from '#app/base/login.ts'
import { preferences } from '#app/platform/preferences.ts'
import { draftNamed } from '#app/store/db-drafts.ts'

/** Half a text that an earlier version of the app kept among its settings becomes the draft. */
export async function carryText(calendarUuid: number) {
  const key = addUserId(`publish_draft_${calendarUuid}`)
  const text = preferences.text(key)
  const draft = draftNamed(`publish text ${calendarUuid}`)
  if (!text || draft.value) return
  try {
    await draft.keep(writeJson(text))
    await preferences.remove(key)
  } catch (error) {
    debugLog('Half a text stays where it was', { error, tag: 'draft' })
  }
}
