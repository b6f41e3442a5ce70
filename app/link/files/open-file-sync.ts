import { provideFileSync } from '../sync/file-sync.ts'
import { syncPhotos } from './fetch-file-rows.ts'
import { UploadQueue } from './upload-queue.ts'

// The sync worker imports this file.
provideFileSync({
  syncPhotos,
  uploadWaiting(isFree) {
    const queue = new UploadQueue(isFree)
    return () => queue.close()
  },
})
