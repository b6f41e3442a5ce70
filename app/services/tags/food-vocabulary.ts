/*
 * Fetches the common food names and stores them as tags of the given calendar. A mark in the cache
 * remembers that this was done; errors are logged and don't reach the caller.
 */
import { toBoolean, toText } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { getUserId } from '#app/base/login.ts'
import { putFoodTags, topFoods } from '#app/data/tag/food-tags.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheGet, cacheSet } from '#app/store/db-cache.ts'

interface Place {
  uuid: number
  remoteId?: number
}

/** Once for each user. Without network the next form asks again. */
export async function downloadFoods({ uuid: calendarUuid, remoteId: calendarId = 0 }: Place) {
  const isKnown = await cacheGet(CacheAttribute.childrenFoodTagsDownload, toBoolean)
  // The mark alone isn't enough: if no foods are at hand, they are fetched again.
  if (isKnown && topFoods().length) return
  try {
    const names = await fetchFoods()
    await putFoodTags({ calendarUuid, calendarId, userId: getUserId(), names })
    // Comes last, so a failed fetch or save leaves the mark unset.
    await cacheSet(CacheAttribute.childrenFoodTagsDownload, true)
  } catch (error) {
    debugLog('The foods could not be loaded', { error, tag: 'tags' })
  }
}

async function fetchFoods() {
  const reply = await UserProvider.instance.getStaticResources('childrenFoodTags')
  const lists = await reply.shouldBindWithResponse(({ tags, top_tags }) => [top_tags, tags])
  const names = lists.flatMap((list) => (toText(list) ?? '').split(',')).map((name) => name.trim())
  // The set keeps the first place of a name: top_tags "a, b" and tags "b,c," give a, b, c, without
  // the empty end.
  return [...new Set(names)].filter(Boolean)
}
