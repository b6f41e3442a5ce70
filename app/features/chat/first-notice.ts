import { daysBetween, now } from '#app/base/time.ts'
import { showOverlayDialog } from '#app/kit/overlay/dialog.ts'
import { getAppVersionUpdateTime } from '#app/link/session/app-upgrade.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { cacheGet, cacheSet } from '#app/store/db-cache.ts'
import FirstNotice from './FirstNotice.vue'

const longest = 7

/** Says once to each user of a new version that the answers are made by a machine; the key names the page. */
export async function showGptTips(key: string) {
  const name = `${key}_gptTips_${UserSession.instance.appVersion}`
  if (daysBetween(await getAppVersionUpdateTime(), now()) > longest || (await cacheGet(name))) return
  await cacheSet(name, true)
  await showOverlayDialog(FirstNotice, { isFill: true })
}
