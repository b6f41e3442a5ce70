import { StorageError } from '#app/base/storage-error.ts'
import { images, isShowable } from '#app/platform/images.ts'
import { mediaDuration } from '#app/platform/media-duration.ts'
import { files } from '#app/platform/files.ts'
import { withoutTraces } from '#app/platform/without-traces.ts'
import { findCompanion } from './companions.ts'
import { DbFileInfo } from './db-file-info.ts'
import { DbFileInfoFileType, DbFileInfoSourceType } from './file-kinds.ts'
import { isFileExt } from './file-reference.ts'
import { isFileUsed } from './file-uses.ts'

/** Whether this phone has the file, at once. */
export const isExist = (info: DbFileInfo) => isFileExt(info.fileExt) && files.has(info.getLocalPath())

/** For workers, too, which don't hold the names of all files. */
export async function readLocalFile(info: DbFileInfo): Promise<File | undefined> {
  const file = isFileExt(info.fileExt) ? await files.read(info.getLocalPath()) : undefined
  return file?.size ? file : undefined
}

interface Loading {
  /** Measures how long the film or recording plays. */
  isLoadAudioDuration?: boolean
  /** They needn't know where and when it was taken. */
  isForStrangers?: boolean
}

/** Keeps a copy of a picked, shot or recorded file and notes what it is; the record isn't saved yet. */
export async function loadFile(info: DbFileInfo, original: File, loading: Loading = {}) {
  const { isLoadAudioDuration = false, isForStrangers = info.sourceType === DbFileInfoSourceType.post } = loading
  if (!original.size) throw new Error('文件是空的，没有添加')
  await checkPicture(original)
  const file = isForStrangers ? await withoutTraces(original) : original
  info.fileName = file.name
  info.fileExt = extensionOf(file.name)
  if (info.fileType === DbFileInfoFileType.other) info.fileType = typeOf(file)
  if (isLoadAudioDuration) info.millisecondsAudio = await durationOf(file)
  await saveData(info, file)
}

/** What is called a photo and is none would stand on its page as the app's logo for ever. */
async function checkPicture(file: File) {
  const isHeic = /^hei[cf]$/i.test(extensionOf(file.name))
  const isPlain = /^image\/(jpeg|png|gif|webp)$/.test(file.type)
  if (isPlain ? await isShowable(file) : !isHeic) return
  try {
    await images.size(file)
  } catch (cause) {
    throw new Error('照片无法读取，没有添加', { cause })
  }
}

/** Writes the record's file, such as an edited picture. Fails with a text that can be shown. */
export async function saveData(info: DbFileInfo, content: Blob) {
  try {
    await files.write(info.getLocalPath(), content)
  } catch (cause) {
    throw new StorageError('文件保存失败，请检查手机的存储空间', { cause })
  }
  info.fileSize = content.size
  info.getNetworkUri({ forceGenerate: true })
}

/**
 * Forgets a file that was taken out of an entry before it was sent. No entry owns its files: one that another entry
 * shows, or that is on the server, stays.
 */
export async function deleteFile(info: DbFileInfo) {
  const { userId, isSync } = info
  if (isSync || (await isFileUsed({ userId, uniqueNumber: info.getUniqueNumber() }))) return
  const companion = await findCompanion(info)
  for (const one of [info, ...(companion ? [companion] : [])]) await forget(one)
}

async function forget(info: DbFileInfo) {
  info.isDelete = true
  if (info.localId) await info.save({ isSync: false })
  if (isExist(info)) await files.remove(info.getLocalPath())
}

const typeOf = ({ type }: File) =>
  Object.values(DbFileInfoFileType).find((kind) => type.startsWith(`${kind}/`)) ?? DbFileInfoFileType.other

/** Only letters and digits: it becomes part of a path. */
const extensionOf = (name: string) => name.split('.').at(-1)!.replace(/[^a-z0-9]/gi, '') || 'bin'

async function durationOf(file: File) {
  const url = URL.createObjectURL(file)
  try {
    const duration = await mediaDuration(url)
    return duration && Math.trunc(duration)
  } finally {
    URL.revokeObjectURL(url)
  }
}
