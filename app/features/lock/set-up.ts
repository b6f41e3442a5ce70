/*
 * Turns the user's choices about the lock into calls on the shared `LocalAuthService`. What needs
 * an answer first, such as a new secret or a delay, is asked for in a sheet or picker, and without
 * an answer nothing is set.
 */
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { showChoicePicker, wheelsStay } from '#app/kit/pickers/pickers.ts'
import { showPlatformModalBottomSheet } from '#app/kit/sheet/sheet.ts'
import { LocalAuthService } from '#app/services/lock/local-auth-service.ts'
import { detour } from '#app/services/photos/detour.ts'
import NewPassword from './NewPassword.vue'
import NewPattern from './NewPattern.vue'

const lock = () => LocalAuthService.instance
const delays = [0, 5, 10, 15, 30, 60, 180, 300]

let checking: Promise<unknown> | undefined

/** While the phone looks for its owner, further taps count for nothing. */
export const onSetEnableLocalAuth = (isOn: boolean) =>
  (checking ??= setEnableLocalAuth(isOn).finally(() => (checking = undefined)))

async function setEnableLocalAuth(isOn: boolean) {
  if (isOn && !(await lock().isCheckLocalAuth())) return snackbar('提示', '您的设备不支持本地认证')
  // Switching off skips both checks. Anything but exactly `true` from the detour counts as not
  // recognised.
  if (isOn && (await detour(() => lock().learnOwner())) !== true) return snackbar('提示', '没有认出您，请再试一次')
  await lock().setEnableLocalAuth(isOn)
}

export async function onShowLockDelaySecondsDialog() {
  const chosen = await showChoicePicker('自动锁屏时间', delays.map((seconds) => `${seconds} s`))
  // The picker answers with an index into `delays`: 3 gives 15 seconds. Index 0 is a real choice,
  // so only `undefined` means that none was made.
  if (chosen !== undefined) await lock().setLockDelaySeconds(delays[chosen]!)
}

/** A lock goes on when the new secret has been entered, and off at once. */
export const onSetEnablePasswordAuth = (isOn: boolean) =>
  isOn ? onShowResetPasswordDialog() : lock().setEnablePasswordAuth()

export const onSetEnablePatternAuth = (isOn: boolean) => (isOn ? onShowResetPatternDialog() : lock().setEnablePatternAuth())

async function onShowResetPasswordDialog() {
  const password = await showPlatformModalBottomSheet(NewPassword, { title: '重置锁屏密码' })
  // A missing or empty password must stop here, because the same call without a password is how
  // the lock is switched off.
  if (password) await lock().setEnablePasswordAuth(password)
}

async function onShowResetPatternDialog() {
  const pattern = await showPlatformModalBottomSheet(NewPattern, wheelsStay)
  if (pattern) await lock().setEnablePatternAuth(pattern)
}
