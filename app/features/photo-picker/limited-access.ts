import { debugLog } from '#app/base/log.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { permissions } from '#app/platform/permissions.ts'
import { photoLibrary } from '#app/platform/photo-library.ts'
import { detour } from '#app/services/photos/detour.ts'

/** The user says which photos the app may see. */
export async function chooseAccessible() {
  try {
    await detour(() => photoLibrary.chooseAccessible())
  } catch (error) {
    debugLog('The photos could not be taken in', { error, tag: 'photos' })
    snackbar('错误', (error as Error).message)
  }
}

/** Where the app has no settings of its own, the user can still add photos. */
export const allowMore = async () => (await permissions.openSettings()) || chooseAccessible()
