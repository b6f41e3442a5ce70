/*
 * Turns a file's size and extension into short texts for people to read.
 */
import type { DbFileInfo } from './db-file-info.ts'

const units = [
  [2 ** 40, 'TB'],
  [2 ** 30, 'GB'],
  [2 ** 20, 'MB'],
  [2 ** 10, 'KB'],
] as const

/** "1.50 KB" */
export function getFileSize({ fileSize = 0 }: Pick<DbFileInfo, 'fileSize'>) {
  // The units run from large to small, so the first that fits is the largest: 1536 passes TB, GB
  // and MB and becomes "1.50 KB". A missing size counts as 0 bytes.
  const [size, unit] = units.find(([size]) => fileSize >= size) ?? []
  return size ? `${(fileSize / size).toFixed(2)} ${unit}` : `${fileSize} bytes`
}

const names = {
  图像: ['jpg', 'png', 'gif', 'jpeg'],
  PDF: ['pdf'],
  文档: ['doc', 'docx'],
  表格: ['xls', 'xlsx'],
  演示文稿: ['ppt', 'pptx'],
  视频: ['mp4', 'mkv', 'flv'],
  音频: ['mp3', 'wav', 'aac'],
}

/** What kind of file it is, in a word. */
export function getNameFromExtension({ fileExt }: Pick<DbFileInfo, 'fileExt'>) {
  if (!fileExt) return ''
  const found = Object.entries(names).find(([, endings]) => endings.includes(fileExt.toLowerCase()))
  return found?.[0] ?? '未知'
}
