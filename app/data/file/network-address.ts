/*
 * Builds a file's download address from its record alone, without asking the server. The path
 * holds source type, month, owner and number; the query holds what `parametersOf` finds in the
 * record at that moment.
 */
import { getEnvironment } from '#app/base/environment.ts'
import { now } from '#app/base/time.ts'
import type { DbFileInfo } from './db-file-info.ts'
import { DbFileInfoFileType } from './file-kinds.ts'

/** The address under which the server will have the file; it also says what pages must know before they load it. */
export function networkAddressOf(file: DbFileInfo) {
  // The first seven characters of the time are year and month: "2024-05" becomes "MjAyNC0wNQ==".
  // The replacements keep a slash out of the path.
  const month = btoa((file.createdAt ?? now()).slice(0, 7)).replaceAll('+', '-').replaceAll('/', '_')
  const name = `${file.userId}-${file.getUniqueNumber()}.${file.fileExt ?? ''}`
  return `${getEnvironment().download_domain}/${file.sourceType}/${month}/${name}?${parametersOf(file).join('&')}`
}

function parametersOf(file: DbFileInfo) {
  const { width = 0, height = 0 } = file.getEntity() ?? {}
  const thumbnail = file.fileType === DbFileInfoFileType.video && file.getVideoThumbnailUniqueNumber()
  const film = file.isLivePhoto() && file.getLivePhotoVideoUniqueNumber()
  // Without both sides `d=1` takes the place of the size, so the query is never empty.
  return [
    width > 0 && height > 0 ? `original_size=${width}x${height}` : 'd=1',
    ...(file.millisecondsAudio ? [`duration=${file.millisecondsAudio}`] : []),
    ...(file.fileSize === undefined ? [] : [`file_size=${file.fileSize}`]),
    ...(file.isNeedAnalyze ? ['is_need_analyze=1'] : []),
    ...(thumbnail ? [`video=${thumbnail}`] : []),
    ...(film ? [`live_photo_video=${film}`] : []),
  ]
}
