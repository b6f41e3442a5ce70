/*
 * Appends a blob to a file through a synchronous access handle and answers with the new size.
 */
import { answerWith } from './asked-worker.ts'

export interface Addition {
  file: FileSystemFileHandle
  content: Blob
}

answerWith(async ({ file, content }: Addition) => {
  const bytes = new Uint8Array(await content.arrayBuffer())
  const access = await file.createSyncAccessHandle()
  const size = access.getSize()
  try {
    if (access.write(bytes, { at: size }) < bytes.length) throw new DOMException('The disk is full', 'QuotaExceededError')
    access.flush()
    return access.getSize()
  } catch (error) {
    // Undoes a partial write: 40 of 60 bytes added to 100 go back to 100.
    access.truncate(size)
    throw error
  } finally {
    access.close()
  }
})
