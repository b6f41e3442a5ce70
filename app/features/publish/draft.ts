import { shallowReactive } from 'vue'
import { EventLogout } from '#app/base/app-events.ts'
import { eventBus } from '#app/base/events.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'

/** What the user has written and added but not sent. It outlives the page, which goes with its tab. */
export class Draft {
  text = ''
  photos: readonly DbFileInfo[] = []
  /** Files that exist for this draft alone, so far. */
  private readonly made = new Set<DbFileInfo>()

  constructor() {
    return shallowReactive(this)
  }

  add(photo: DbFileInfo, { isMade }: { isMade: boolean }) {
    if (isMade) this.made.add(photo)
    this.photos = [...this.photos, photo]
  }

  /** Answers whether nothing else can need the file. */
  remove(photo: DbFileInfo) {
    this.photos = this.photos.filter((other) => other !== photo)
    return this.made.delete(photo)
  }
}

const drafts = new Map<number, Draft>()
eventBus.on(EventLogout, () => drafts.clear())

export function draftOf({ uuid }: DbAppsCalendar) {
  const draft = drafts.get(uuid) ?? new Draft()
  drafts.set(uuid, draft)
  return draft
}
