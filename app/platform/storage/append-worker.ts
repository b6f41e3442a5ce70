import { answerWith } from '../asked-worker.ts'

export interface Addition {
  file: FileSystemFileHandle
  /** Where the content begins. What lies behind it was left by an addition that failed. */
  end: number
  content: Blob
}

answerWith(async ({ file, end, content }: Addition) => {
  const bytes = new Uint8Array(await content.arrayBuffer())
  const access = await file.createSyncAccessHandle()
  try {
    access.truncate(end)
    if (access.write(bytes, { at: end }) < bytes.length) throw new DOMException('The disk is full', 'QuotaExceededError')
    access.flush()
  } finally {
    access.close()
  }
})
