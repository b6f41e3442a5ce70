import { toText, type JsonMap } from '#app/base/json.ts'
import { addUserId } from '#app/base/login.ts'
import { now, parseTime, type WallTime } from '#app/base/time.ts'
import { preferences } from '#app/platform/preferences.ts'
import { notices } from '../notices.ts'
import { UserSession } from './user-session.ts'

export interface VersionUpgradeModel {
  newVersionContent?: string
  androidApkUrl?: string
  newVersionNumber?: string
}

/** Stands in the notice when the user is to be asked at once. */
const askNow = '提示更新'

/** The server knows a newer app. */
export async function keepUpgradeNotice(json: JsonMap) {
  const content = toText(json.new_version_content)
  const versionUpgradeModel: VersionUpgradeModel = {
    newVersionContent: content?.replaceAll(askNow, ''),
    androidApkUrl: toText(json.android_apk_url),
    newVersionNumber: toText(json.new_version_number),
  }
  UserSession.instance.set({ hasNewVersion: true, versionUpgradeModel })
  if (content?.includes(askNow)) await showUpgradeDialog()
}

/** Offers each version once to a user, unless he asks for it himself. */
export async function showUpgradeDialog({ force = false } = {}) {
  const { isLogin, versionUpgradeModel: version } = UserSession.instance
  if (!isLogin || !version) return
  const name = addUserId(`version_tips_${version.newVersionNumber ?? ''}`)
  if (preferences.flag(name) && !force) return
  await preferences.set(name, true)
  if (version.androidApkUrl) notices().offerUpgrade(version.androidApkUrl)
}

/** When this version of the app first ran. */
export async function getAppVersionUpdateTime(): Promise<WallTime> {
  const name = `appVersionUpdateTime_${UserSession.instance.appVersion}`
  const stored = preferences.text(name)
  if (stored === undefined) await preferences.set(name, now().slice(0, 19))
  return parseTime(stored) ?? now()
}
