import { toMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { isFileExt, readReference, toNetworkAddress } from '#app/data/file/file-reference.ts'
import { getNameFromExtension } from '#app/data/file/file-texts.ts'
import { tryCall } from '#app/kit/feedback/try-call.ts'
import { download } from '#app/platform/download.ts'
import { files } from '#app/platform/files.ts'
import { share } from '../../feedback/share.ts'

/** The file record that a document carries. Others may have written it: a strange one can't be opened. */
export function readAttachment(source: string) {
  try {
    const file = DbFileInfo.fromJson(toMap(source) ?? {})
    return isFileExt(file.fileExt) ? file : undefined
  } catch (error) {
    debugLog("An attachment can't be read", { error, tag: 'document' })
    return undefined
  }
}

export const isPicture = (file: DbFileInfo) => getNameFromExtension(file) === '图像'

/** Hands it to the phone, which knows what shows it. What another phone has sent comes from the server. */
export const openAttachment = (file: DbFileInfo) =>
  tryCall(async () => {
    const own = readReference(file.networkUri ?? '')
    const content = (await files.read(file.getLocalPath())) ?? (own && (await download(toNetworkAddress(file.networkUri!))))
    if (!content) throw new Error('The file is nowhere')
    await share([new File([content], file.fileName || `附件.${file.fileExt}`, { type: content.type })])
  })
