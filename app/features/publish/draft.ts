import { shallowReactive } from 'vue'
import { EventLogout } from '#app/base/app-events.ts'
import { eventBus } from '#app/base/events.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'

export interface Draft {
  text: string
  readonly photos: DbFileInfo[]
}

const drafts = new Map<number, Draft>()
eventBus.on(EventLogout, () => drafts.clear())

/** What the user has written and added for this calendar but not sent. It outlives the page, which goes with its tab. */
export function draftOf({ uuid }: DbAppsCalendar) {
  const known = drafts.get(uuid)
  if (known) return known
  const draft: Draft = { text: '', photos: shallowReactive([]) }
  drafts.set(uuid, draft)
  return draft
}
