import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { permissions } from '#app/platform/permissions.ts'
import { detour } from '#app/services/photos/detour.ts'
import { determinePosition } from '#app/services/records/locator-service.ts'
import { askPhone, silencePhone } from '#app/services/reminders/notification-helper.ts'
import { userSettings } from '#app/services/settings/user-settings.ts'

/** It goes on once the phone allows it. */
export async function toggleApplicationNotification(isOn: boolean) {
  if (!isOn) silencePhone()
  else if (!(await detour(askPhone))) snackbar('通知权限未开启', '请在设置中开启通知权限')
}

/** The user's wish is kept even while the phone refuses. The next record has its place already. */
export async function updateLocationEnabled(isOn: boolean) {
  userSettings.locationEnabled = isOn
  if (!isOn) return
  if (await isPlaceAllowed()) await determinePosition(60_000)
  else snackbar('位置权限未开启', '请在设置中开启位置权限')
}

async function isPlaceAllowed() {
  const status = await detour(() => permissions.request('location'))
  if (status === 'permanentlyDenied') await detour(permissions.openSettings)
  return status === 'granted'
}
