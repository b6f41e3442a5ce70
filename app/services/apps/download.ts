/*
 * Asks the server for record types changed since the time it last gave, stores them and tells
 * listeners. Once started, followCatalogue does this at the first connection and tries again at a
 * later one if it failed.
 */
import { eventBus } from '#app/base/events.ts'
import { toText } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { EventMenstruationUpdate } from '#app/data/app-events/event-menstruation-update.ts'
import { DbApps } from '#app/data/apps/db-apps.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import { QNWebSocketStatus } from '#app/link/socket/socket-messages.ts'
import { WebSocketStatusChange } from '#app/link/socket/web-socket-controller.ts'
import { cacheGet, cacheSet } from '#app/store/db-cache.ts'
import { appSyncToDb } from './catalogue.ts'

const lastUpdate = 'app_all_last_update_time'

/** Takes over what the server has changed in the catalogue since the last answer. */
export async function downloadApps() {
  const known = (await cacheGet(lastUpdate, toText)) ?? ''
  const reply = await UserProvider.instance.getApps(known, { isBackground: true })
  const news = await reply.shouldBindWithResponse((data) => ({
    apps: DbApps.fromJsonArray(data.apps),
    time: toText(data[lastUpdate]) ?? known,
  }))
  // The time is stored after the types: if saving fails, the next question begins at the old time
  // and gets them again.
  if (news.apps.length) {
    await appSyncToDb(news.apps)
    await cacheSet(lastUpdate, news.time)
  }
  // Fired without news as well, but not when the request or the saving fails.
  eventBus.fire(new EventMenstruationUpdate())
}

/** Looks once for news, as soon as the server can be reached. */
export function followCatalogue() {
  let isUpToDate = false
  return eventBus.on(WebSocketStatusChange, async ({ status }) => {
    if (isUpToDate || status !== QNWebSocketStatus.connected) return
    // Set before the wait, so that a second connection meanwhile starts no second download.
    isUpToDate = true
    try {
      await downloadApps()
    } catch (error) {
      isUpToDate = false
      debugLog('The record types could not be brought up to date', { error, tag: 'apps' })
    }
  })
}
