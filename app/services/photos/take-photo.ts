import type { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { inCalendar } from '#app/data/file/calendar-files.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import type { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { loadFile } from '#app/data/file/local-copy.ts'
import { camera } from '#app/platform/camera.ts'
import { detour } from './detour.ts'

interface Taking {
  /** Stores the record, too. */
  isSave?: boolean
}

/** One photo from the phone's camera; nothing when the user took none. Fails with a text that can be shown. */
export async function pickImage(calendar: DbAppsCalendar, sourceType: DbFileInfoSourceType, { isSave }: Taking = {}) {
  const photo = await detour(camera.takePhoto).catch((cause) => {
    throw new Error('图片选择失败', { cause })
  })
  if (!photo) return undefined
  if (!photo.size) throw new Error('图片不能为空')
  const info = await fileOfPhoto(photo, calendar, sourceType)
  if (isSave) await info.save()
  return info
}

/** For any file that the user has made or chosen. */
export async function fileOfPhoto(photo: File, calendar: DbAppsCalendar | undefined, sourceType: DbFileInfoSourceType) {
  const info = new DbFileInfo(sourceType, inCalendar(calendar))
  await loadFile(info, photo, { isLoadAudioDuration: /^(audio|video)\//.test(photo.type) })
  return info
}
