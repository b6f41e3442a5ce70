import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { limits } from '#protocol/names.ts'
import { UploadProvider } from '../http/upload-provider.ts'
import { RefusedUpload } from './refused-upload.ts'

/** Hears which part of the file is on the server, from 0 to 1. */
export type HearProgress = (progress: number) => void

/** Goes on behind the last slice that the server took, even after a restart of the app. */
export async function uploadSlices(info: DbFileInfo, file: File, hear?: HearProgress) {
  while (info.sentBytes < file.size) {
    const end = Math.min(info.sentBytes + limits.slice, file.size)
    if (!(await uploadSlice(info, file.slice(info.sentBytes, end)))) throw new RefusedUpload('切片文件上传失败')
    info.sentBytes = end
    await info.save({ isSync: false, silent: true })
    hear?.(end / file.size)
  }
}

const uploadSlice = ({ userId, uniqueNumber = 0, sentBytes: position }: DbFileInfo, bytes: Blob) =>
  UploadProvider.instance.uploadChunk({ userId, uniqueNumber, position, bytes })
