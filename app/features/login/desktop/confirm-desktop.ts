/*
 * Lets another device log in by its scanned code. The same request goes out twice: first without a
 * decision, to learn which device is asking, then with `ok` or `cancel` once the user has answered
 * the dialog.
 */
import { appName } from '#app/base/environment.ts'
import { toMap, toText } from '#app/base/json.ts'
import { showDialog } from '#app/kit/dialog/dialog.ts'
import { atWork } from '#app/kit/feedback/progress.ts'
import { tryCall } from '#app/kit/feedback/try-call.ts'
import { UserProvider } from '#app/link/http/user-provider.ts'
import DesktopDialog from './DesktopDialog.vue'

/** The user has scanned the code of another device, which he may now let in. `leave` closes the scanner. */
export async function confirmDesktop(qrCode: string, leave: () => void) {
  const device = await askForDevice(qrCode)
  // Without a device it ends here with the scanner still open, since `leave` has not run.
  if (!device) return
  const name = `${toText(device.name) ?? ''} ${appName}`
  const isAllowed = await showDialog(DesktopDialog, { props: { name }, isPersistent: true })
  leave()
  await tryCall(() => answer(qrCode, isAllowed ? 'ok' : 'cancel'))
}

async function answer(qrCode: string, confirm?: 'ok' | 'cancel') {
  return toMap(await (await UserProvider.instance.qrLoginInMobile(qrCode, confirm)).responseMessage())
}

async function askForDevice(qrCode: string) {
  // Filled from inside the callback; it stays `undefined` when the request fails.
  let device: ReturnType<typeof toMap>
  await atWork(() => tryCall(async () => (device = toMap((await answer(qrCode))?.device))))
  return device
}
