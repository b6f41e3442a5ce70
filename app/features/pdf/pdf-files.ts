import { getUserId } from '#app/base/login.ts'
import { files, folders } from '#app/platform/files.ts'

/** A document that the user has made of his records. */
export interface PdfFile {
  path: string
  name: string
  /** In bytes. */
  size: number
  /** In milliseconds since 1970. */
  madeAt: number
}

/** Those of the logged-in user, the newest first. */
export async function findPdfFiles(): Promise<PdfFile[]> {
  const folder = `${folders.document}/${getUserId()}/`
  const paths = files.names().filter((path) => path.startsWith(folder) && path.endsWith('.pdf') && path.includes('叶叶手记'))
  const found = await Promise.all(paths.map(describe))
  return found.filter((file) => file !== undefined).sort((one, other) => other.madeAt - one.madeAt)
}

async function describe(path: string): Promise<PdfFile | undefined> {
  const file = await files.read(path)
  return file && { path, name: nameOf(path), size: file.size, madeAt: file.lastModified }
}

export const nameOf = (path: string) => path.split('/').at(-1)!

/** "1.50 KB" */
export function formatFileSize(size: number) {
  if (size < 1024) return `${size} B`
  return size < 1_048_576 ? `${(size / 1024).toFixed(2)} KB` : `${(size / 1_048_576).toFixed(2)} MB`
}
