import { debugLog } from '#app/base/log.ts'
import type { DbCalendarUserIndex } from '#app/data/calendar/db-calendar-user-index.ts'
import { pickTessalyAssets } from '#app/features/photo-picker/index.ts'
import type { BaseController } from '#app/kit/controller.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { CodeScan } from '#app/kit/scanner/code-scan.ts'
import { AssetKinds, photoLibrary } from '#app/platform/photo-library.ts'
import { takeCodes, type Scanning } from './take-codes.ts'

/**
 * Takes the codes of a photo that the user chooses; answers with his place in the calendar that he has joined.
 * Nothing opens any more once he has left the page.
 */
export async function scanPicture(page: BaseController, scanning: Scanning = {}) {
  const [asset] = (await pickTessalyAssets({ maxAssets: 1, kinds: AssetKinds.image })) ?? []
  if (!asset) return undefined
  let joined: DbCalendarUserIndex | undefined
  try {
    const photo = await photoLibrary.original(asset.id)
    const detections = new CodeScan().read(photo!)
    for await (const texts of detections) {
      if (page.isClosed) break
      await takeCodes(texts, scanning, (member) => (joined = member))
    }
  } catch (error) {
    debugLog('A photo can\'t be searched for codes', { error, tag: 'scanner' })
    showToast('照片无法读取，请换一张')
  }
  return joined
}
