import { debugLog } from '#app/base/log.ts'
import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import type { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { snackbar } from '#app/kit/feedback/snackbar.ts'
import { openWith } from '#app/kit/navigation/open-with.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { permissions } from '#app/platform/permissions.ts'
import { detour } from '#app/services/photos/detour.ts'
import { fileOfPhoto } from '#app/services/photos/take-photo.ts'

/**
 * Up to four photos in a row with the app's own camera, as records that aren't saved yet; nothing when none was taken. If the
 * app ends they are there when the camera is opened again, until whoever asked for them calls `dropShots`.
 */
export async function pickMultiCamera(calendar: DbAppsCalendar | undefined, sourceType: DbFileInfoSourceType) {
  try {
    const photos = (await takePhotos()) ?? []
    const infos = await Array.fromAsync(photos, (photo) => fileOfPhoto(photo, calendar, sourceType))
    for (const info of infos) info.isFromCamera = true
    return infos.length ? infos : undefined
  } catch (error) {
    debugLog('No photos were taken', { error, tag: 'camera' })
    snackbar('错误', '拍照失败')
    return undefined
  }
}

async function takePhotos() {
  if (!(await detour(requestStoragePermission))) {
    snackbar('错误', '没有存储权限')
    return undefined
  }
  return openWith(() => import('./camera-page.ts'), ({ cameraPage }) => push(cameraPage, { argv: { maxCount: 4 } }))
}

async function requestStoragePermission() {
  const photos = await permissions.request('photos')
  return photos === 'granted' || (await permissions.request('storage')) === 'granted'
}
