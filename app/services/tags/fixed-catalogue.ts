/*
 * Keeps the server's common themes in a local key-value store and copies them into calendars. A
 * download sends the stored version along and replaces the stored catalogue only when tags come
 * back; otherwise the stored one is the answer. Callers pass the result to putFixedTags, one
 * calendar at a time.
 */
import { toInteger, toList, toMap, type JsonMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { getUserId } from '#app/base/login.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { syncDbFixedAllTags } from '#app/data/tag/fixed-tags.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { openKeyValues } from '#app/platform/key-values.ts'

/** The themes that the server has for everybody. */
interface FixedCatalogue {
  version: number
  tags: JsonMap[]
}

const stored = openKeyValues('allFixedTags')
const none: FixedCatalogue = { version: 0, tags: [] }
let downloading: Promise<FixedCatalogue> | undefined

/** The newest catalogue; without network the one from last time. All who ask meanwhile share one call. */
export function downloadAllFixedTags(): Promise<FixedCatalogue> {
  // Cleared on success and on failure alike, so the next call after that asks the server again.
  downloading ??= download().finally(() => (downloading = undefined))
  return downloading
}

export const storedFixedTags = async () => ((await stored.get('catalogue')) ?? none) as FixedCatalogue

async function download() {
  const known = await storedFixedTags()
  try {
    const reply = await UserProvider.instance.downloadAllFixedTags(known.version)
    const newest = await reply.shouldBindWithResponse(({ category }) => readCatalogue(toMap(category)))
    // An empty reply keeps what is known. With version 5 stored, a reply without a category reads
    // as version 0 and no tags; storing it would lose both the themes and the version.
    if (newest.tags.length === 0) return known
    await stored.set('catalogue', newest)
    return newest
  } catch (error) {
    debugLog('The fixed tags could not be loaded', { error, tag: 'tags' })
    // Also reached when the newest catalogue arrived but couldn't be stored.
    return known
  }
}

const readCatalogue = (json: JsonMap = {}): FixedCatalogue => ({
  version: toInteger(json.version) ?? 0,
  tags: toList<JsonMap>(json.tags),
})

export async function putFixedTags(calendar: DbAppsCalendar, { tags }: FixedCatalogue) {
  const { uuid: calendarUuid, remoteId: calendarId = 0 } = calendar
  // An empty catalogue changes nothing in the calendar.
  if (tags.length) await syncDbFixedAllTags({ calendarUuid, calendarId, userId: getUserId(), tags })
}
